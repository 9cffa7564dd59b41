"""Draws one glTF model to a square PNG with a transparent background. Written by Vellora."""
import math
import os
import sys

import bpy
from mathutils import Vector

LENS = 50.0
SENSOR = 36.0
SAMPLES = 48
AROUND = 32.0
ABOVE = 18.0
MARGIN = 1.15
# Name, degrees round, degrees above, strength.
SUNS = (("key", -40, 40, 2.2), ("fill", 60, 15, 0.9), ("rim", 170, 30, 1.4))
SURROUNDINGS = (0.8, 0.8, 0.8, 1.0)


def bounding_sphere(scene):
    corners = [
        thing.matrix_world @ Vector(corner)
        for thing in scene.objects
        if thing.type == "MESH"
        for corner in thing.bound_box
    ]
    if not corners:
        raise RuntimeError("The model has nothing to draw.")
    centre = Vector([(min(axis) + max(axis)) / 2 for axis in zip(*corners)])
    return centre, max(0.001, max((corner - centre).length for corner in corners))


def stand(scene, thing, target, distance, around, above):
    """Imported models look toward negative Y, so 0 degrees round is in front."""
    a, b = math.radians(around), math.radians(above)
    toward = Vector((math.sin(a) * math.cos(b), -math.cos(a) * math.cos(b), math.sin(b)))
    thing.location = target.location + toward * distance
    scene.collection.objects.link(thing)
    aim = thing.constraints.new("TRACK_TO")
    aim.target = target
    aim.track_axis = "TRACK_NEGATIVE_Z"
    aim.up_axis = "UP_Y"


def add_camera(scene, target, radius):
    distance = radius * MARGIN / math.sin(math.atan(SENSOR / 2 / LENS))
    camera = bpy.data.cameras.new("camera")
    camera.lens = LENS
    camera.sensor_width = SENSOR
    camera.clip_start = distance / 100
    camera.clip_end = distance * 100
    thing = bpy.data.objects.new("camera", camera)
    stand(scene, thing, target, distance, AROUND, ABOVE)
    scene.camera = thing


def add_lights(scene, target, radius):
    for name, around, above, strength in SUNS:
        sun = bpy.data.lights.new(name, "SUN")
        sun.energy = strength
        sun.angle = math.radians(15)
        stand(scene, bpy.data.objects.new(name, sun), target, 4 * radius, around, above)


def add_surroundings(scene):
    """Gives metal and glass a grey room to mirror. As light it would bleach what the suns shade."""
    world = bpy.data.worlds.new("world")
    world.cycles_visibility.diffuse = False
    world.use_nodes = True
    tree = world.node_tree
    tree.nodes.clear()
    background = tree.nodes.new("ShaderNodeBackground")
    background.inputs["Color"].default_value = SURROUNDINGS
    output = tree.nodes.new("ShaderNodeOutputWorld")
    tree.links.new(background.outputs["Background"], output.inputs["Surface"])
    scene.world = world


def render(scene, out, size):
    scene.render.engine = "CYCLES"
    scene.cycles.device = "CPU"
    scene.cycles.samples = SAMPLES
    scene.render.resolution_x = size
    scene.render.resolution_y = size
    scene.render.resolution_percentage = 100
    scene.render.film_transparent = True
    scene.view_settings.view_transform = "Standard"
    scene.render.image_settings.file_format = "PNG"
    scene.render.image_settings.color_mode = "RGBA"
    scene.render.image_settings.color_depth = "8"
    scene.render.filepath = out
    bpy.ops.render.render(write_still=True)
    if not os.path.isfile(out):
        raise RuntimeError("Blender drew no picture.")


def main():
    values = sys.argv[sys.argv.index("--") + 1 :] if "--" in sys.argv else []
    if len(values) != 3:
        raise RuntimeError("usage: <model.gltf> <out.png> <size>")
    model, out, size = values
    bpy.ops.wm.read_factory_settings(use_empty=True)
    bpy.ops.import_scene.gltf(filepath=model)
    bpy.context.view_layer.update()
    scene = bpy.context.scene
    centre, radius = bounding_sphere(scene)
    target = bpy.data.objects.new("target", None)
    target.location = centre
    scene.collection.objects.link(target)
    add_camera(scene, target, radius)
    add_lights(scene, target, radius)
    add_surroundings(scene)
    render(scene, out, int(size))


main()
