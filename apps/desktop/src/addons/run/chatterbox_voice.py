# Written by Vellora, which replaces it whenever it differs.
import argparse
import array
import importlib
import json
import math
import random
import re
import sys
import types
import warnings
import wave

PIECE_LIMIT = 240
CLOSING_MARKS = "\"'\u201d\u2019\u00bb)]"

# Breaths in seconds, at the default pause.
STOP_BREATH = 0.3
SHORT_BREATH = 0.15
QUESTION_BREATH = 0.35
PARAGRAPH_BREATH = 0.5

SILENCE = 0.00316
QUIETEST_FLOOR = 0.0001
SHORTEST_SILENCE = 0.08
EDGE_KEPT = 0.08
LONGEST_PAUSE = 0.45
PAUSE_KEPT = 0.35
FADE = 0.015
LISTENING_GAP = 1.0
FULL_SCALE = 32767


def say(**line):
    print(json.dumps(line), flush=True)


def provide_pkg_resources():
    """The watermarker finds its model through pkg_resources, which setuptools dropped in version 81."""
    try:
        with warnings.catch_warnings():
            warnings.simplefilter("ignore")
            import pkg_resources
    except ImportError:
        from importlib.resources import files

        def resource_filename(package, resource):
            module = importlib.import_module(package)
            return str(files(module.__package__ or package).joinpath(resource))

        stand_in = types.ModuleType("pkg_resources")
        stand_in.resource_filename = resource_filename
        sys.modules["pkg_resources"] = stand_in


def watermarker_class():
    """The package swallows the failure to import its watermarker, so import it again to learn the reason."""
    import perth

    if getattr(perth, "PerthImplicitWatermarker", None) is not None:
        return perth.PerthImplicitWatermarker
    words = "Chatterbox's watermarker (resemble-perth) does not load"
    try:
        from perth.perth_net.perth_net_implicit.perth_watermarker import PerthImplicitWatermarker
    except Exception as error:
        raise RuntimeError(f"{words}: {type(error).__name__}: {error}")
    raise RuntimeError(words)


def check():
    provide_pkg_resources()
    import torch

    watermarker_class()()
    from chatterbox.mtl_tts import ChatterboxMultilingualTTS

    say(ok=True)


def breath_after(sentence, ends_paragraph):
    bare = sentence.rstrip(CLOSING_MARKS)
    if ends_paragraph or bare.endswith(("...", "\u2026")):
        return PARAGRAPH_BREATH
    if bare.endswith(("?", "!")):
        return QUESTION_BREATH
    if bare.endswith((",", ";", ":", "-", "\u2013", "\u2014")):
        return SHORT_BREATH
    return STOP_BREATH


def pieces_of(script):
    """(text, breath) pairs. One go of the model gives about 40 seconds at most."""
    pieces = []
    for paragraph in re.split(r"\n[ \t]*\n\s*", script):
        parts = re.split(r"(?<=[.!?\u2026])\s+|\n+", paragraph)
        sentences = [part.strip() for part in parts if part.strip()]
        for index, sentence in enumerate(sentences):
            while len(sentence) > PIECE_LIMIT:
                space = sentence.rfind(" ", 0, PIECE_LIMIT)
                cut = space if space > 0 else PIECE_LIMIT
                pieces.append((sentence[:cut].strip(), SHORT_BREATH))
                sentence = sentence[cut:].strip()
            pieces.append((sentence, breath_after(sentence, index == len(sentences) - 1)))
    return pieces


def silent_runs(samples, rate):
    shortest = max(1, int(SHORTEST_SILENCE * rate))
    runs, start = [], None
    for index, value in enumerate([*samples, 1.0]):
        if abs(value) < SILENCE:
            start = index if start is None else start
        elif start is not None:
            if index - start >= shortest:
                runs.append((start, index))
            start = None
    return runs


def tightened(samples, rate):
    """The model pads a piece with silence, and sometimes stops for seconds in mid-sentence."""
    runs = silent_runs(samples, rate)
    if runs == [(0, len(samples))]:
        return samples
    edge, half = int(EDGE_KEPT * rate), int(PAUSE_KEPT * rate) // 2
    kept, position, end = [], 0, len(samples)
    for start, stop in runs:
        if start == 0:
            position = max(0, stop - edge)
        elif stop == len(samples):
            end = start + edge
        elif stop - start > LONGEST_PAUSE * rate:
            kept += samples[position : start + half]
            position = stop - half
    return kept + samples[position:end]


def capped(samples, text, rate):
    """The model can run on past a short sentence with words of its own."""
    return samples[: int((0.09 * len(text) + 0.4) * rate)]


def noise_floor(samples, rate):
    size = max(1, int(0.02 * rate))
    stretches = (samples[start : start + size] for start in range(0, len(samples) - size + 1, size))
    levels = (math.sqrt(sum(value * value for value in stretch) / size) for stretch in stretches)
    heard = sorted(level for level in levels if level > 0)
    return min(SILENCE, max(QUIETEST_FLOOR, heard[int(len(heard) * 0.1)])) if heard else QUIETEST_FLOOR


def crossfade(voice, part, fade):
    overlap = min(fade, len(voice), len(part))
    for index in range(overlap):
        share = (index + 1) / (overlap + 1)
        voice[index - overlap] = voice[index - overlap] * (1 - share) + part[index] * share
    voice.extend(part[overlap:])


def joined(pieces, rate, pause_scale):
    """Breaths are filled with low noise: exact zeros sound as if the voice had dropped out."""
    noise = random.Random(0)
    fade = int(FADE * rate)
    voice = list(pieces[0][0])
    for (earlier, breath), (samples, _) in zip(pieces, pieces[1:]):
        floor = noise_floor(earlier, rate)
        length = round(breath * pause_scale * rate) + 2 * fade
        crossfade(voice, [noise.gauss(0, floor) for _ in range(length)], fade)
        crossfade(voice, samples, fade)
    eased = min(fade, len(voice) // 2)
    for index in range(eased):
        voice[index] *= (index + 1) / (eased + 1)
        voice[-1 - index] *= (index + 1) / (eased + 1)
    return voice


def read_track(path):
    with wave.open(path, "rb") as track:
        return array.array("h", track.readframes(track.getnframes())), track.getframerate()


def write_voice(path, voice, rate):
    # The wave module takes and gives samples in this computer's byte order, and stores them little-endian.
    samples = array.array("h", (max(-32768, min(32767, round(value * FULL_SCALE))) for value in voice))
    with open(path, "wb") as file, wave.open(file, "wb") as out:
        out.setnchannels(1)
        out.setsampwidth(2)
        out.setframerate(rate)
        out.writeframes(samples.tobytes())
    say(done=True, seconds=round(len(voice) / rate, 2), out=path)


def join(options):
    with open(options.join, encoding="utf-8") as file:
        planned = json.load(file).get("pieces")
    if not planned:
        raise ValueError("the plan has no pieces in it")
    tracks = {path: read_track(path) for path in {piece["file"] for piece in planned}}
    pieces = []
    for piece in planned:
        samples, rate = tracks[piece["file"]]
        cut = samples[round(piece["from"] * rate) : round(piece["to"] * rate)]
        pieces.append(([value / FULL_SCALE for value in cut], piece["breath"]))
    write_voice(options.out, joined(pieces, rate, 1), rate)


def chosen_pieces(options):
    if not options.weights or not options.text_file:
        raise ValueError("--weights and --text-file are needed to speak")
    with open(options.text_file, encoding="utf-8") as file:
        pieces = list(enumerate(pieces_of(file.read()), 1))
    if not pieces:
        raise ValueError("the script has no words in it")
    if options.only is None:
        return pieces
    wanted = {int(number) for number in options.only.split(",") if number.strip()}
    chosen = [piece for piece in pieces if piece[0] in wanted]
    if not chosen:
        raise ValueError("--only names no piece of the script")
    return chosen


def load_model(options):
    provide_pkg_resources()
    import torch

    watermarker_class()
    from chatterbox.mtl_tts import ChatterboxMultilingualTTS

    model = ChatterboxMultilingualTTS.from_local(options.weights, "cuda" if torch.cuda.is_available() else "cpu")
    if getattr(model, "watermarker", None) is None:
        raise RuntimeError("Chatterbox loaded without its watermarker (resemble-perth)")
    if options.sample:
        model.prepare_conditionals(options.sample, exaggeration=options.exaggeration)
    return model, torch


def speak(options):
    pieces = chosen_pieces(options)
    pause_scale = options.pause / STOP_BREATH
    model, torch = load_model(options)
    rate = model.sr
    spoken, track = [], []
    for line, (number, (text, breath)) in enumerate(pieces, 1):
        if options.seed is not None:
            torch.manual_seed(options.seed + number)
        sound = model.generate(
            text, language_id=options.language, exaggeration=options.exaggeration, cfg_weight=options.cfg_weight
        )
        samples = capped(tightened(sound.flatten().tolist(), rate), text, rate)
        if not options.listening:
            spoken.append((samples, breath))
            say(line=line, of=len(pieces))
            continue
        if line > 1:
            # Without a gap the transcriber merges the words of neighbouring pieces.
            track += [0.0] * round(LISTENING_GAP * rate)
        place = {"from": round(len(track) / rate, 6), "to": round((len(track) + len(samples)) / rate, 6)}
        track += samples
        say(line=line, of=len(pieces), piece=number, text=text, breath=round(breath * pause_scale, 4), **place)
    write_voice(options.out, track if options.listening else joined(spoken, rate, pause_scale), rate)


def read_options():
    parser = argparse.ArgumentParser()
    parser.add_argument("--out", required=True)
    for name in ("--join", "--weights", "--text-file", "--sample", "--only"):
        parser.add_argument(name)
    parser.add_argument("--language", default="he")
    parser.add_argument("--exaggeration", type=float, default=0.5)
    parser.add_argument("--cfg-weight", type=float, default=0.5)
    parser.add_argument("--pause", type=float, default=STOP_BREATH)
    parser.add_argument("--listening", action="store_true")
    parser.add_argument("--seed", type=int)
    return parser.parse_args()


def main():
    if sys.argv[1:2] == ["--check"]:
        return check()
    options = read_options()
    return join(options) if options.join else speak(options)


if __name__ == "__main__":
    try:
        main()
    except Exception as error:
        print(json.dumps({"error": f"{type(error).__name__}: {error}"}), file=sys.stderr, flush=True)
        sys.exit(1)
