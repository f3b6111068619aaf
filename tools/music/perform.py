"""Plays an arrangement as people would: with breath, accents and small imprecisions. Writes a MIDI file."""
import math
import random
import struct
from typing import NamedTuple

from band import INSTRUMENTS


# The synthesizer begins notes on a grid that fits whole milliseconds only so often. A piece lasts a multiple of it: then its second
# pass sounds just like the first.
GRID = 0.64  # seconds: 441 blocks of 64 samples


class Event(NamedTuple):
    seconds: float
    data: bytes


def clock(course):
    """The seconds at each 32nd of the piece. The pace breathes with the phrases, and slows down where the score says so."""
    seconds, tempo, times = 0.0, 120, []
    for play, part, _, _ in course:
        tempo = play.tempo or tempo
        steps = int(part.length * 32)
        for step in range(steps):
            times.append(seconds)
            bar, left = (x / 32 / float(part.bar) for x in (step, steps - step))
            pace = 1 + 0.012 * math.sin(math.tau * bar / 4)
            if play.slows and left < 1.5:
                pace *= 1 - 0.16 * (1.5 - left)
            seconds += 60 / tempo / 8 / pace
    stretch = round(seconds / GRID) * GRID / seconds
    return [time * stretch for time in [*times, seconds]]


def when(times, at, swing):
    beat, rest = divmod(float(at) * 4, 1)
    rest = rest * 2 * swing if rest < 0.5 else swing + (rest - 0.5) * 2 * (1 - swing)
    step = min(int((beat + rest) * 8), len(times) - 2)
    return times[step] + (times[step + 1] - times[step]) * ((beat + rest) * 8 - step)


def phrases(notes):
    """Phrases end where a voice rests."""
    phrase, end = [], 0
    for note in sorted(notes):
        if phrase and note.start > end:
            yield phrase
            phrase = []
        phrase.append(note)
        end = max(end, note.start + note.length)
    if phrase:
        yield phrase


def accent(at, part):
    """In a bar the first beat weighs most, and what lies between the beats least."""
    return 5 if at % part.bar == 0 else 0 if at % part.beat == 0 else -5


def swell(channel, start, end, level):
    """A long note grows and fades a little, and its vibrato comes late."""
    length = end - start
    steps = max(2, int(length / 0.08))
    for i in range(steps):
        x = i / steps
        loud = level * (0.875 + 0.25 * math.sin(math.pi * min(1, x * 1.15) ** 0.8))
        yield Event(start + x * length, bytes((0xB0 | channel, 11, min(127, round(loud)))))
        if length > 0.5:
            yield Event(start + x * length, bytes((0xB0 | channel, 1, round(26 * max(0, x - 0.3)))))


def perform(score, course):
    """The channel of each instrument, all events of one pass, and its length in seconds."""
    chance = random.Random(score.path.stem)
    times = clock(course)
    channels, events = {}, []
    free = [channel for channel in range(16) if channel != 9]  # the drums' one
    for play, part, start, band in course:
        for name, (notes, place, is_written) in band.items():
            instrument = INSTRUMENTS[name]
            if name not in channels:
                channels[name] = 9 if instrument.drum else free.pop(0)
            channel = channels[name]
            force, level = (50, 108) if place == 0 else (42, 90) if is_written else (36, 80)
            late = 0.0  # musicians drift apart and find each other again
            for phrase in phrases(notes):
                top = max(note.pitch for note in phrase)
                for i, note in enumerate(phrase):
                    loud = play.loudness[0] + (play.loudness[1] - play.loudness[0]) * float(note.start / part.length)
                    arch = 6 * math.sin(math.pi * (i + 1) / (len(phrase) + 1))
                    velocity = force + 12 * loud + accent(note.start, part) + arch - (top - note.pitch) / 4 + chance.gauss(0, 2.5)
                    if instrument.drum:
                        velocity *= instrument.level / 100 * (0.7 if note.touch == "o" else 1)
                    late = 0.8 * late + chance.gauss(0, 0.004)
                    begin, end = (when(times, at, score.swing) - instrument.early for at in
                                  (start + note.start, start + note.start + note.length))
                    end -= min(0.04, (end - begin) / 10) if note.touch != "." else (end - begin) / 2
                    begin = max(0.0, begin + late + chance.gauss(0, 0.003))
                    end = max(begin + 0.04, end)
                    events.append(Event(begin, bytes((0x90 | channel, note.pitch, max(1, min(127, round(velocity)))))))
                    events.append(Event(end, bytes((0x80 | channel, note.pitch, 0))))
                    if instrument.sings and end - begin > 0.3:
                        events += swell(channel, begin, end, level)
                    elif not instrument.drum:
                        events.append(Event(begin, bytes((0xB0 | channel, 11, level))))
    return channels, sorted(events), times[-1]


def write_midi(path, channels, events, end):
    """A tick is a millisecond."""
    setup = []
    for name, channel in channels.items():
        instrument = INSTRUMENTS[name]
        controls = {91: 46, 93: 0} if instrument.drum else {0: instrument.bank, 7: instrument.level, 10: instrument.pan, 91: 46, 93: 0}
        setup += [bytes((0xB0 | channel, *control)) for control in controls.items()] + [bytes((0xC0 | channel, instrument.program))]
    track, last = bytearray(b"\0\xff\x51\x03" + (1_000_000).to_bytes(3, "big")), 0
    for seconds, data in [Event(0, data) for data in setup] + events + [Event(end, b"\xff\x2f\0")]:
        tick = max(last, round(seconds * 1000))
        delta, last = tick - last, tick
        digits = [delta & 127]
        while delta := delta >> 7:
            digits.insert(0, delta & 127 | 128)
        track += bytes(digits) + data
    path.write_bytes(struct.pack(">4sIHHH4sI", b"MThd", 6, 0, 1, 1000, b"MTrk", len(track)) + track)
