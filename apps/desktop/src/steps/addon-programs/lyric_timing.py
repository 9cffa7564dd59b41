"""Times the known lyrics of a song against its voice. Written by Vellora."""
import argparse
import json
import logging
import math
import os
import sys
from dataclasses import dataclass, replace

ADDON = os.path.dirname(os.path.dirname(os.path.abspath(__file__)))

FRAME = 0.02
QUIET_DB = 20
LONG_WORD = 1.0
BREATH = 0.25
DIP_WITHIN = 1.2
DIP_AROUND = 0.2
DIP_DB = 6.0
SHORTEST_WORD = 0.25
NO_TIME = 0.05
HALF_SECOND = 0.5
HELD_AT_MOST = 3.0
SILENT_DB = 25
SILENCE = 3.0
LINE_BREAK = 4.0
MOVED_WORD = 0.4
LINE_ONSET_AHEAD = 2.0
LINE_ONSET_BACK = 1.0
LINE_PAUSE = 0.3
LINE_SOFT_DB = 10

WHISPER_RATE = 16000
STRETCH = 0.1
SHORTEST_SPAN = 0.3
TOUCHING = 0.02
# Keeps a time that lies on a frame's edge from falling into the frame before.
SLACK = 1e-6


@dataclass
class Word:
    text: str
    start: float
    end: float
    line: int = 0


def frames_in(seconds):
    return round(seconds / FRAME)


class Loudness:
    """The level of a sound in steps of equal length."""

    def __init__(self, samples, rate, step):
        import numpy

        size = round(rate * step)
        count = len(samples) // size
        squares = numpy.square(samples[: count * size].reshape(count, size), dtype="float64")
        self.step = step
        self.levels = (20 * numpy.log10(numpy.sqrt(squares.mean(axis=1)) + 1e-9)).tolist()
        self.loud = float(numpy.percentile(self.levels, 95)) if count else 0.0
        padded = [0.0, *self.levels, 0.0]
        self.smooth = [sum(padded[at : at + 3]) / 3 for at in range(count)]

    def at(self, seconds):
        return math.floor(seconds / self.step + SLACK)

    def has(self, frame):
        return 0 <= frame < len(self.levels)

    def under_loud(self, frame):
        return self.loud - self.levels[frame] if self.has(frame) else math.inf

    def is_voiced(self, frame):
        return self.under_loud(frame) < QUIET_DB

    def is_silent(self, frame):
        return self.under_loud(frame) > SILENT_DB

    def dips(self, first, last):
        """The frames from first to last at which the voice sinks between two sounds."""
        side, smooth = frames_in(DIP_AROUND), self.smooth
        return [
            at
            for at in range(max(first, side), min(last, len(smooth) - side - 1) + 1)
            if smooth[at] <= min(max(smooth[at - side : at]), max(smooth[at + 1 : at + side + 1])) - DIP_DB
            and smooth[at] <= min(smooth[at - 1], smooth[at + 1])
        ]


# Sure points: where Whisper, on its own, heard the words of the lyrics.


def key_of(text):
    return "".join(letter for letter in text.lower() if letter.isalnum())


def letters_changed(one, other):
    """How many letters are removed and added to turn one into the other."""
    common = [0] * (len(other) + 1)
    for letter in one:
        row = [0]
        for at, theirs in enumerate(other):
            row.append(common[at] + 1 if letter == theirs else max(row[at], common[at + 1]))
        common = row
    return len(one) + len(other) - 2 * common[-1]


def agreement(one, other):
    if one == other:
        return 2
    shorter, longer = sorted((len(one), len(other)))
    if shorter < 4 or longer - shorter > 2:
        return 0
    return 1 if letters_changed(one, other) <= (4 if longer >= 8 else 2) else 0


def pair_words(words, heard, guide):
    """For each lyric word that was heard, the place of the heard word. Both orders are kept."""
    keys = [key_of(word.text) for word in words]
    heard_keys = [key_of(word.text) for word in heard]

    def score(i, j):
        points = agreement(keys[i], heard_keys[j])
        if not points:
            return -math.inf
        return points - (0.5 * min(1.0, abs(guide[i] - heard[j].start) / 60) if guide else 0)

    best = [[0.0] * (len(heard) + 1) for _ in range(len(words) + 1)]
    for i in range(len(words)):
        for j in range(len(heard)):
            best[i + 1][j + 1] = max(best[i][j] + score(i, j), best[i][j + 1], best[i + 1][j])
    pairs, i, j = {}, len(words), len(heard)
    while i and j:
        if best[i][j] == best[i - 1][j - 1] + score(i - 1, j - 1):
            i, j = i - 1, j - 1
            pairs[i] = j
        elif best[i][j] == best[i - 1][j]:
            i -= 1
        else:
            j -= 1
    return pairs


def sure_points(pairs):
    return {i: j for i, j in pairs.items() if pairs.get(i - 1) == j - 1 or pairs.get(i + 1) == j + 1}


def runs_of(places):
    """The first and the one after the last of each run of neighbouring numbers."""
    runs = []
    for place in places:
        if runs and runs[-1][1] == place:
            runs[-1][1] += 1
        else:
            runs.append([place, place + 1])
    return runs


def by_line(words):
    lines = {}
    for word in words:
        lines.setdefault(word.line, []).append(word)
    return list(lines.values())


def voiced_parts(stretches, start, end):
    """What is left of a span without its long silences."""
    silent = [at for at in range(stretches.at(start), stretches.at(end)) if stretches.is_silent(at)]
    parts, since = [], start
    for first, after in runs_of(silent):
        if (after - first) * STRETCH >= SILENCE - SLACK:
            parts.append((since, first * STRETCH))
            since = after * STRETCH
    parts.append((since, end))
    return [(a, b) for a, b in parts if b - a >= STRETCH - SLACK] or [(start, end)]


def in_song(seconds, parts):
    for start, end in parts:
        if seconds <= end - start:
            return start + seconds
        seconds -= end - start
    return parts[-1][1]


def aligned_times(run, parts, voice, align):
    import numpy

    sound = numpy.concatenate([voice[round(a * WHISPER_RATE) : round(b * WHISPER_RATE)] for a, b in parts])
    try:
        aligned = align(sound, [" ".join(word.text for word in line) for line in by_line(run)])
    except Exception:
        return []
    return [(in_song(word.start, parts), in_song(word.end, parts)) for word in aligned]


def time_run(run, start, end, voice, stretches, align):
    times = []
    if end - start >= SHORTEST_SPAN:
        times = aligned_times(run, voiced_parts(stretches, start, end), voice, align)
    if len(times) != len(run):
        each = max(0.0, end - start) / len(run)
        times = [(start + at * each, start + (at + 1) * each) for at in range(len(run))]
    for word, (word_start, word_end) in zip(run, times):
        word.start, word.end = word_start, word_end


def close_up(line, stretches):
    """No line stays split across a solo: its smaller side moves next to the larger."""
    for at in range(1, len(line)):
        last, following = line[at - 1], line[at]
        gap = range(stretches.at(last.end), stretches.at(following.start))
        if following.start - last.end < LINE_BREAK or 2 * sum(map(stretches.is_silent, gap)) < len(gap):
            continue
        if len(line) - at <= at:
            moved, start = line[at:], last.end
        else:
            moved, start = line[:at], following.start - at * MOVED_WORD
        for count, word in enumerate(moved):
            word.start = max(0.0, start + count * MOVED_WORD)
            word.end = start + (count + 1) * MOVED_WORD
        return


def time_between_sure_points(lines, whole, heard, voice, align):
    words = [Word(text, 0.0, 0.0, line) for line, texts in enumerate(lines) for text in texts.split()]
    guide = [word.start for word in whole] if len(whole) == len(words) else None
    sure = sure_points(pair_words(words, heard, guide))
    for i, j in sure.items():
        words[i].start, words[i].end = heard[j].start, heard[j].end
    stretches = Loudness(voice, WHISPER_RATE, STRETCH)
    for first, after in runs_of(at for at in range(len(words)) if at not in sure):
        start = words[first - 1].end if first else 0.0
        end = words[after].start if after < len(words) else len(voice) / WHISPER_RATE
        time_run(words[first:after], start, end, voice, stretches, align)
    for line in by_line(words):
        close_up(line, stretches)
    return words


# Fitting the words to the sound of the voice.


def start_with_voice(word, loudness):
    frame = loudness.at(word.start)
    while not loudness.is_voiced(frame) and (frame + 1) * FRAME < word.end:
        frame += 1
    word.start = max(0.0, min(max(word.start, frame * FRAME), word.end - NO_TIME))
    if word.end - word.start > LONG_WORD:
        word.start = min(max(word.start, onset_before_end(word, loudness)), word.end - 0.1)
    word.start, word.end = round(word.start, 3), round(max(word.start, word.end), 3)


def onset_before_end(word, loudness):
    frame, onset, quiet = loudness.at(word.end), word.start, 0
    while frame * FRAME >= word.start and quiet * FRAME < BREATH:
        if loudness.is_voiced(frame):
            onset, quiet = frame * FRAME, 0
        else:
            quiet += 1
        frame -= 1
    return onset


def start_after_dips(words, lined, loudness):
    """The aligner hands a held note's tail to the next word, which is really sung after the dip."""
    for at in range(1, len(words)):
        if abs(lined[at].start - lined[at - 1].end) > TOUCHING + SLACK:
            continue
        is_last = at + 1 == len(words)
        limit = lined[at].end if is_last else lined[at + 1].end - SHORTEST_WORD
        dips = loudness.dips(loudness.at(lined[at].start), loudness.at(min(lined[at].start + DIP_WITHIN, limit)))
        word, before = words[at], words[at - 1]
        start = round((dips[0] + 1) * FRAME, 3) if dips else word.start
        if start <= word.start:
            continue
        word.start, word.end = start, max(word.end, start + SHORTEST_WORD)
        before.end = max(before.start, min(before.end, start))
        if not is_last and words[at + 1].start < word.end:
            after = words[at + 1]
            after.start, after.end = word.end, max(after.end, word.end + NO_TIME)


def start_before_next(words, lined, loudness):
    """A word that the aligner gave no time is sung just before the next one."""
    for at, (own, following) in enumerate(zip(lined, lined[1:])):
        word = words[at]
        if own.end - own.start > NO_TIME + SLACK or own.line != following.line or word.start != own.start:
            continue
        if not HALF_SECOND < following.start - own.start <= HELD_AT_MOST:
            continue
        earliest = max(own.start, following.start - DIP_WITHIN)
        dips = loudness.dips(loudness.at(earliest), loudness.at(following.start - NO_TIME))
        start = round((dips[-1] + 1) * FRAME if dips else max(own.start, following.start - SHORTEST_WORD), 3)
        if start <= own.start:
            continue
        word.start, word.end = start, max(start, following.start)
        if at and words[at - 1].end >= own.start - TOUCHING - SLACK:
            words[at - 1].end = start


def start_lines(words, loudness):
    floor = 0.0
    for line in by_line(words):
        word = line[0]
        frame = loudness.at(word.start)
        if loudness.has(frame) and loudness.under_loud(frame) > LINE_SOFT_DB:
            ceiling = line[1].start if len(line) > 1 else word.start + LINE_ONSET_AHEAD
            start_where_voice_returns(word, frame, ceiling, loudness)
        elif loudness.has(frame):
            start_where_voice_began(word, frame, floor, loudness)
        floor = line[-1].end


def start_where_voice_returns(word, frame, ceiling, loudness):
    for at in range(frame, frame + frames_in(LINE_ONSET_AHEAD) + 1):
        before = range(max(0, at - frames_in(LINE_PAUSE)), at)
        if loudness.under_loud(at) <= LINE_SOFT_DB and any(map(loudness.is_silent, before)):
            if at * FRAME < ceiling - NO_TIME:
                word.start = round(at * FRAME, 3)
                word.end = max(word.end, word.start + SHORTEST_WORD)
            return


def start_where_voice_began(word, frame, floor, loudness):
    onset = frame
    while frame - onset < frames_in(LINE_ONSET_BACK) and loudness.is_voiced(onset - 1):
        onset -= 1
    pause = range(onset - frames_in(LINE_PAUSE), onset)
    if onset < frame and pause[0] >= 0 and not any(map(loudness.is_voiced, pause)) and onset * FRAME >= floor:
        word.start = round(onset * FRAME, 3)


def fit_to_voice(words, loudness):
    for word in words:
        start_with_voice(word, loudness)
    lined = [replace(word) for word in words]
    start_after_dips(words, lined, loudness)
    start_before_next(words, lined, loudness)
    start_lines(words, loudness)


# The libraries.


def load_libraries():
    sys.path.insert(0, os.path.join(ADDON, "source"))
    import audio_separator.separator
    import numpy
    import scipy.signal
    import soundfile
    import stable_whisper


def separate_voice(song, work):
    import soundfile
    from audio_separator.separator import Separator

    separator = Separator(
        log_level=logging.ERROR,
        model_file_dir=os.path.join(ADDON, "models", "separator"),
        output_dir=work,
        output_single_stem="Vocals",
        use_soundfile=True,
    )
    separator.load_model(model_filename="Kim_Vocal_2.onnx")
    stem = os.path.join(work, separator.separate(song)[0])
    samples, rate = soundfile.read(stem, dtype="float32", always_2d=True)
    return samples.mean(axis=1), rate


def words_of(result):
    return [
        Word(word.word.strip(), float(word.start), float(word.end), line)
        for line, segment in enumerate(result.segments)
        for word in segment.words
        if word.word.strip()
    ]


def time_lyrics(options):
    import stable_whisper
    from scipy.signal import resample_poly

    tell({"stage": "separating"})
    samples, rate = separate_voice(options.song, options.work)

    tell({"stage": "aligning"})
    model = stable_whisper.load_model("small", device="cpu", download_root=os.path.join(ADDON, "models", "whisper"))
    with open(options.text_file, encoding="utf-8") as file:
        lines = [line.strip() for line in file if line.strip()]
    voice = resample_poly(samples, WHISPER_RATE, rate).astype("float32")
    settings = {"language": options.language, "ignore_compatibility": True}

    def align(sound, texts):
        return words_of(model.align(sound, "\n".join(texts), original_split=True, **settings))

    words = align(voice, lines)

    tell({"stage": "listening"})
    try:
        heard = words_of(model.transcribe(voice, condition_on_previous_text=False, temperature=0, **settings))
    except Exception as error:
        heard = None
        print("listening " + reason_of(error), file=sys.stderr, flush=True)
    if heard is not None:
        words = time_between_sure_points(lines, words, heard, voice, align)

    fit_to_voice(words, Loudness(samples, rate, FRAME))
    write_words(options.out, words)
    if options.heard and heard is not None:
        write_words(options.heard, heard)


def write_words(path, words):
    entries, start = [], 0.0
    for word in words:
        start = max(start, round(word.start, 3))
        entries.append({"id": len(entries), "text": word.text, "start": start, "end": max(start, round(word.end, 3))})
    with open(path, "w", encoding="utf-8") as file:
        json.dump(entries, file, ensure_ascii=False)


def tell(value):
    print(json.dumps(value), flush=True)


def reason_of(error):
    return " ".join(str(error).split()) or type(error).__name__


def main():
    parser = argparse.ArgumentParser()
    for name in ("--song", "--text-file", "--out", "--heard", "--work"):
        parser.add_argument(name)
    parser.add_argument("--language", default="en")
    parser.add_argument("--check", action="store_true")
    options = parser.parse_args()
    try:
        load_libraries()
        if options.check:
            tell({"ok": True})
        else:
            time_lyrics(options)
    except Exception as error:
        print(reason_of(error), file=sys.stderr, flush=True)
        return 1
    return 0


if __name__ == "__main__":
    sys.exit(main())
