"""The instruments, and how those that accompany make their notes from the chords."""
import itertools
from fractions import Fraction
from typing import NamedTuple

from score import Note


class Instrument(NamedTuple):
    program: int  # of the sound font
    bank: int
    low: int  # its range, as MIDI pitches
    high: int
    middle: int  # where its chords lie
    level: int  # makes all equally loud; of 127, for drums of 100
    pan: int  # 0 is left, 64 the middle
    sings: bool = False  # its notes can swell; others are struck
    early: float = 0  # seconds by which it begins earlier, as it speaks slowly
    drum: int = 0  # its key in the drum kit


INSTRUMENTS = {
    "clarinet": Instrument(71, 0, 50, 91, 62, 90, 74, True, 0.02),
    "flute": Instrument(73, 0, 60, 96, 74, 79, 52, True, 0.04),
    "recorder": Instrument(74, 0, 65, 98, 76, 77, 50, True, 0.01),
    "whistler": Instrument(78, 0, 62, 96, 74, 63, 60, True, 0.02),
    "oboe": Instrument(68, 0, 58, 91, 67, 77, 56, True, 0.01),
    "bassoon": Instrument(70, 0, 34, 72, 50, 77, 78, True, 0.01),
    "horn": Instrument(60, 0, 41, 77, 57, 76, 44, True, 0.02),
    "trumpet": Instrument(56, 0, 54, 86, 65, 74, 48, True, 0.01),
    "trombone": Instrument(57, 0, 40, 72, 53, 61, 84, True, 0.01),
    "tuba": Instrument(58, 0, 31, 60, 42, 100, 70, True, 0.01),
    "violin": Instrument(40, 0, 55, 100, 69, 91, 46, True, 0.05),
    "cello": Instrument(42, 0, 36, 76, 52, 74, 82, True, 0.06),
    "strings": Instrument(49, 0, 36, 96, 60, 94, 64, True, 0.08),
    "accordion": Instrument(21, 8, 53, 93, 62, 100, 88, True, 0.01),
    "harmonica": Instrument(22, 0, 60, 92, 69, 100, 60, True, 0.01),
    "voices": Instrument(53, 0, 48, 84, 62, 86, 64, True, 0.04),
    "pizzicato": Instrument(45, 0, 36, 96, 60, 118, 54),
    "guitar": Instrument(24, 0, 40, 84, 56, 86, 38),
    "mandolin": Instrument(25, 16, 55, 93, 67, 82, 32),
    "ukulele": Instrument(24, 8, 60, 88, 66, 81, 34),
    "harp": Instrument(46, 0, 31, 100, 62, 104, 30),
    "piano": Instrument(0, 8, 28, 103, 58, 114, 70),
    "harpsichord": Instrument(6, 0, 36, 89, 60, 98, 72),
    "celesta": Instrument(8, 0, 60, 108, 79, 100, 96),
    "glockenspiel": Instrument(9, 0, 72, 108, 84, 88, 94),
    "musicbox": Instrument(10, 0, 60, 108, 79, 118, 80),
    "vibraphone": Instrument(11, 0, 53, 89, 67, 91, 86),
    "marimba": Instrument(12, 0, 45, 96, 62, 95, 40),
    "xylophone": Instrument(13, 0, 65, 108, 77, 104, 92),
    "dulcimer": Instrument(15, 0, 50, 88, 65, 110, 36),
    "kalimba": Instrument(108, 0, 55, 91, 67, 98, 90),
    "bass": Instrument(32, 0, 33, 60, 42, 102, 64),
    "contrabass": Instrument(43, 0, 33, 60, 42, 127, 66, True, 0.03),
    **{name: Instrument(40, 128, key, key, key, level, pan, drum=key) for name, key, level, pan in (
        ("brushes", 38, 62, 58), ("sweep", 40, 80, 58), ("kick", 36, 62, 64), ("sidestick", 37, 55, 58), ("tambourine", 54, 45, 76),
        ("ride", 51, 60, 80), ("shaker", 70, 48, 84), ("triangle", 81, 38, 100), ("woodblock", 76, 38, 40), ("lowblock", 77, 40, 44),
        ("castanets", 85, 48, 90), ("bells", 83, 40, 96))},
}


def voicings(tones, middle):
    """The chord with its notes close together, from each of them upwards. Of four tones the fifth stays out."""
    tones = [tone for i, tone in enumerate(tones) if len(tones) == 3 or i != 2]
    for first in range(len(tones)):
        turned = tones[first:] + tones[:first]
        for low in range(middle - 12, middle + 6):
            if low % 12 == turned[0]:
                notes = [low]
                for tone in turned[1:]:
                    notes.append(notes[-1] + (tone - notes[-1]) % 12)
                yield notes


class Accompanist:
    """Plays patterns. It goes to each chord the nearest way, and remembers where it was from part to part."""

    def __init__(self, instrument):
        self.instrument, self.hands, self.foot = instrument, None, None

    def voice(self, chord):
        middle = self.instrument.middle

        def effort(notes):
            moves = sum(abs(a - b) for a, b in zip(notes, self.hands)) if self.hands else 0
            return moves + 0.6 * abs(sum(notes) / len(notes) - middle)

        self.hands = min(voicings(chord.tones, middle), key=effort)
        return self.hands

    def bass(self, tone):
        low = self.instrument.low
        near = self.foot or self.instrument.middle
        self.foot = min((p for p in range(low, low + 17) if p % 12 == tone), key=lambda p: abs(p - near) + 0.3 * abs(p - low - 7))
        return self.foot

    def approach(self, following, scale):
        """The step before the next chord's bass, from the side of the last note."""
        goal = min((p for p in range(self.instrument.low, self.instrument.low + 17) if p % 12 == following.bass),
                   key=lambda p: abs(p - self.foot))
        way = -1 if self.foot < goal or (self.foot == goal and goal > self.instrument.low + 3) else 1
        step = goal + way
        return step if step % 12 in scale else step + way

    def pitches(self, sign, chord, following, scale):
        if self.instrument.drum:
            return [self.instrument.drum]
        if sign == "b":
            return [self.bass(chord.bass)]
        if sign == "f":
            fifth = chord.tones[2] if chord.bass == chord.root else chord.root
            return [self.bass(fifth)]
        if sign == "a":
            return [self.approach(following, {*scale, *chord.tones})]
        if sign == "*":
            return self.voice(chord)
        octave, place = divmod(int(sign) - 1, len(self.voice(chord)))
        return [self.hands[place] + 12 * octave]

    def play(self, pattern, part, following):
        """`following` is the chord after the part."""
        if pattern == "~":
            return self.hold(part)
        notes, bars = [], pattern.split("|")
        chords = part.chords + [following._replace(start=part.length)]
        sounding = None  # its sign, notes and chord
        for number in range(int(part.length / part.bar)):
            signs = bars[number % len(bars)]
            step = part.bar / len(signs)
            for place, sign in enumerate(signs):
                at = number * part.bar + place * step
                index = max(i for i, chord in enumerate(part.chords) if chord.start <= at)
                if sign == "." or (sign == "-" and not sounding):
                    sounding = None
                    continue
                is_held = sign == "-"
                if is_held and (sounding[1] == index or self.instrument.drum):
                    notes[-sounding[2]:] = [n._replace(length=n.length + step) for n in notes[-sounding[2]:]]
                    continue
                sign = sounding[0] if is_held else sign  # a note that is held is struck anew when the chord changes
                pitches = self.pitches(sign, part.chords[index], chords[index + 1], part.scale())
                notes += [Note(at, step, pitch, "o" if sign == "o" else "") for pitch in pitches]
                sounding = sign, index, len(pitches)
        return notes

    def hold(self, part):
        """Chords that lie: a note that the next one has as well goes on."""
        notes, lying = [], {}
        for i, chord in enumerate(part.chords):
            end = part.chords[i + 1].start if i + 1 < len(part.chords) else part.length
            pitches = self.voice(chord)
            lying = {pitch: lying.get(pitch, chord.start) for pitch in pitches}
            following = self.peek(part.chords[i + 1]) if i + 1 < len(part.chords) else []
            notes += [Note(lying[pitch], end - lying[pitch], pitch) for pitch in pitches if pitch not in following]
            lying = {pitch: start for pitch, start in lying.items() if pitch in following}
        return sorted(notes)

    def peek(self, chord):
        hands = self.hands
        following, self.hands = self.voice(chord), hands
        return following


def arrange(score):
    """Gives each instrument its notes for the whole piece: (play, part, start, {instrument: (notes, place in the band, whether they are written)})."""
    players, at, course = {}, Fraction(0), []
    for number, play in enumerate(score.plays):
        part = score.parts[play.part]
        after = score.plays[(number + 1) % len(score.plays)]
        following = score.parts[after.part].chords[0]
        shift = after.up - play.up
        following = following._replace(bass=(following.bass + shift) % 12)
        band = {}
        for place, (name, what) in enumerate(play.band):
            instrument = INSTRUMENTS[name]
            voice = what.rstrip("',")
            octaves = what.count("'") - what.count(",")
            is_written = voice in part.voices
            if is_written:
                notes = [n._replace(pitch=n.pitch + 12 * octaves + play.up) for n in part.voices[voice]]
            else:
                player = players.setdefault(name, Accompanist(instrument))
                notes = player.play(what, part, following)
                if not instrument.drum:
                    notes = [n._replace(pitch=n.pitch + play.up) for n in notes]
            before = band.get(name, ([], place, is_written))
            band[name] = before[0] + notes, *before[1:]
        course.append((play, part, at, band))
        at += part.length
    return course
