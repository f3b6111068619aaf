#!/usr/bin/env python3
"""Plays a score into a sound file: render.py content/music/house.abc house.ogg, or house.mid to open it elsewhere.

The file goes on past the end with the first seconds of the next pass, while the end still rings. LOOPSTART and LOOPLENGTH in its
comments say, in samples, from where to go on playing when it is over, so that nobody hears the seam."""
import array
import math
import pathlib
import subprocess
import sys
import tempfile

from band import arrange
from perform import Event, perform, write_midi
from score import Score

RATE = 44100
RING = 4.0  # seconds that the next pass has begun before the file ends
SOUND_FONT = "/usr/share/sounds/sf3/MuseScore_General_Lite.sf3"
LOUDNESS = 10 ** (-20 / 20) * 32768  # the average of all pieces
PEAK = 10 ** (-6.5 / 20) * 32768
BLOCK = 512  # samples of both sides that share a gain


def play(midi, end):
    """Both sides in turn, up to the end. A note that is still held then would keep the synthesizer playing for ever."""
    command = ["fluidsynth", "-ni", "-q", "-F", "/dev/stdout", "-T", "raw", "-O", "s16", "-r", str(RATE), "-g", "1.5", "-C", "0",
               "-o", "synth.reverb.room-size=0.55", "-o", "synth.reverb.damp=0.35", "-o", "synth.reverb.level=0.6", SOUND_FONT, midi]
    size = 4 * round(end * RATE)
    with subprocess.Popen(command, stdout=subprocess.PIPE) as synthesizer:
        sound = array.array("h", synthesizer.stdout.read(size))
        synthesizer.kill()
    if 2 * len(sound) < size:
        sys.exit("fluidsynth ended too early")
    return sound


def balance(sound):
    """Makes the piece as loud as all others, and takes back the few moments that would rise above the effects."""
    some = sound[::14]
    average = math.sqrt(sum(x * x for x in some) / len(some))
    gain = LOUDNESS / average
    blocks = range(0, len(sound), BLOCK)
    gains = [min(gain, PEAK / max(1, max(sound[i:i + BLOCK]), -min(sound[i:i + BLOCK]))) for i in blocks]
    near = 8
    gains = [min(gains[max(0, i - near):i + near + 1]) for i in range(len(gains))]  # before a peak and after it
    gains = [sum(part) / len(part) for part in (gains[max(0, i - near):i + near] for i in range(len(gains)))]
    gains.append(gains[-1])
    louder = [int(x * gain) for x in (*range(32768), *range(-32768, 0))]  # most of the piece needs no more than this
    for i, start in enumerate(blocks):
        here, change = gains[i], (gains[i + 1] - gains[i]) / BLOCK
        part = sound[start:start + BLOCK]
        is_free = change == 0 and here == gain
        part = map(louder.__getitem__, part) if is_free else [int(x * (here + change * k)) for k, x in enumerate(part)]
        sound[start:start + BLOCK] = array.array("h", part)


def hide_seam(sound, start, length):
    """The end becomes just what stands before the place from where it goes on."""
    fade = RATE // 20
    for i in range(2 * fade):
        part = i / (2 * fade)
        at = 2 * (start + length - fade) + i
        sound[at] = int(sound[at] * (1 - part) + sound[at - 2 * length] * part)


def main(source, target):
    score = Score(source)
    pathlib.Path(target).absolute().parent.mkdir(parents=True, exist_ok=True)
    course = arrange(score)
    channels, events, seconds = perform(score, course)
    if target.endswith(".mid"):
        return write_midi(pathlib.Path(target), channels, events, seconds)
    length = round(seconds * RATE)
    again = [Event(event.seconds + length / RATE, event.data) for event in events if event.seconds < RING]
    with tempfile.NamedTemporaryFile(suffix=".mid") as midi:
        write_midi(pathlib.Path(midi.name), channels, sorted(events + again), seconds + RING + 1)
        sound = play(midi.name, seconds + RING)
    balance(sound)
    hide_seam(sound, len(sound) // 2 - length, length)
    command = ["oggenc", "-Q", "-r", "-B", "16", "-C", "2", "-R", str(RATE), "-q", "3", "-t", score.title,
               "-c", f"LOOPSTART={len(sound) // 2 - length}", "-c", f"LOOPLENGTH={length}", "-o", target, "-"]
    subprocess.run(command, check=True, input=sound.tobytes())


if __name__ == "__main__":
    main(*sys.argv[1:])
