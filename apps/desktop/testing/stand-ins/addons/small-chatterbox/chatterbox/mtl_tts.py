import array
import os
import subprocess


class Sound(array.array):
    def flatten(self):
        return self


class ChatterboxMultilingualTTS:
    sr = 16000
    watermarker = object()

    @classmethod
    def from_local(cls, folder, device):
        os.stat(os.path.join(folder, "ve.pt"))
        return cls()

    def prepare_conditionals(self, sample, exaggeration):
        os.stat(sample)

    def generate(self, text, language_id, exaggeration, cfg_weight):
        words = "".join(letter if letter.isalnum() else " " for letter in text)
        source = ["-f", "lavfi", "-i", f"flite=text='{words}':voice=rms"]
        return Sound("f", subprocess.check_output(["ffmpeg", "-v", "error", *source, "-ar", "16000", "-f", "f32le", "-"]))
