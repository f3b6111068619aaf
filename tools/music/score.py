"""Reads a score: ABC notation for the tunes and their chords, and %%play lines that say who plays what."""
import pathlib
import re
from fractions import Fraction
from typing import NamedTuple

SHARPS = {"C": 0, "G": 1, "D": 2, "A": 3, "E": 4, "B": 5, "F#": 6, "F": -1, "Bb": -2, "Eb": -3, "Ab": -4, "Db": -5, "Gb": -6,
          "Am": 0, "Em": 1, "Bm": 2, "F#m": 3, "C#m": 4, "G#m": 5, "Dm": -1, "Gm": -2, "Cm": -3, "Fm": -4, "Bbm": -5}
STEPS = dict(zip("CDEFGAB", (0, 2, 4, 5, 7, 9, 11)))
CHORDS = {"": (0, 4, 7), "m": (0, 3, 7), "7": (0, 4, 7, 10), "m7": (0, 3, 7, 10), "maj7": (0, 4, 7, 11), "6": (0, 4, 7, 9),
          "m6": (0, 3, 7, 9), "dim": (0, 3, 6), "dim7": (0, 3, 6, 9), "m7b5": (0, 3, 6, 10), "aug": (0, 4, 8), "sus4": (0, 5, 7),
          "7sus4": (0, 5, 7, 10), "add9": (0, 2, 4, 7), "9": (0, 2, 4, 10), "7b9": (0, 1, 4, 10)}
TOKEN = re.compile(r'"(?P<chord>[^"]*)"|![^!]*!|\{(?P<grace>[^}]*)\}|\((?P<triplet>3)|[()]|(?P<staccato>\.)'
                   r"|(?P<note>[\^_=]*[A-Ga-gzx][,']*|\[[^]]*\])(?P<count>\d*)(?P<halves>/*)(?P<parts>\d*)|(?P<tie>-)|(?P<dotted>>)|(?P<bar>\|+\]?)|\s+")


class Note(NamedTuple):
    """Times are in whole notes from the start of the part; a pitch is a MIDI number."""
    start: Fraction
    length: Fraction
    pitch: int
    touch: str = ""  # "." for short; of drums "o" for soft


class Chord(NamedTuple):
    start: Fraction
    root: int
    tones: tuple  # pitch classes
    bass: int


class Part:
    def __init__(self, meter, sharps):
        beats, unit = map(int, meter.split("/"))
        self.bar, self.sharps = Fraction(beats, unit), sharps
        self.beat = Fraction(3, 8) if unit == 8 and beats % 3 == 0 else Fraction(1, unit)
        self.voices, self.chords, self.length = {}, [], Fraction(0)

    def in_key(self, letter):
        """Its pitch from C upwards where no accidental stands before it."""
        is_raised, is_lowered = letter in "FCGDAEB"[:max(0, self.sharps)], letter in "BEADGCF"[:max(0, -self.sharps)]
        return STEPS[letter] + is_raised - is_lowered

    def scale(self):
        return {(7 * fifth) % 12 for fifth in range(self.sharps - 1, self.sharps + 6)}


class Play(NamedTuple):
    """One line of the piece's course: a part, how loud it is, and what each instrument plays in it."""
    part: str
    up: int
    loudness: tuple  # at its start and its end
    slows: bool
    tempo: float  # quarters a minute; 0 leaves it
    band: list  # (instrument, what it plays); the first one leads


LOUDNESS = {"pp": 0, "p": 1, "mp": 2, "mf": 3, "f": 4, "ff": 5}


def pitch_class(name):
    return STEPS[name[0]] + name.count("#") - name[1:].count("b")


def read_chord(text, start):
    match = re.fullmatch(r"([A-G][#b]?)([^/]*)(?:/([A-G][#b]?))?", text)
    if not match or match[2] not in CHORDS:
        raise ValueError(f"unknown chord {text}")
    root = pitch_class(match[1]) % 12
    return Chord(start, root, tuple((root + step) % 12 for step in CHORDS[match[2]]), pitch_class(match[3] or match[1]) % 12)


class Reader:
    """Reads one voice of a part."""

    def __init__(self, part, unit):
        self.part, self.unit = part, unit
        self.at, self.notes, self.altered = Fraction(0), [], {}
        self.last, self.is_after_dot = Fraction(0), False
        self.in_triplet, self.touch, self.is_tied, self.grace = 0, "", False, ""

    def pitch(self, text):
        signs, letter, octave = re.fullmatch(r"([\^_=]*)([A-Ga-g])([,']*)", text).groups()
        step = letter.upper()
        height = 12 * (letter.islower() + octave.count("'") - octave.count(","))
        if signs:
            self.altered[letter, octave] = STEPS[step] + signs.count("^") - signs.count("_")
        return 60 + height + self.altered.get((letter, octave), self.part.in_key(step))

    def add(self, text, length):
        pitches = [self.pitch(p) for p in re.findall(r"[\^_=]*[A-Ga-g][,']*", text)]
        ornaments = [self.pitch(p) for p in re.findall(r"[\^_=]*[A-Ga-g][,']*", self.grace)]
        self.grace = ""
        if self.is_tied:
            tied = {note.pitch: i for i, note in enumerate(self.notes) if note.start + note.length == self.at}
            for pitch in [p for p in pitches if p in tied]:
                self.notes[tied[pitch]] = self.notes[tied[pitch]]._replace(length=self.at + length - self.notes[tied[pitch]].start)
                pitches.remove(pitch)
        brief = min(Fraction(1, 28), length / (len(ornaments) + 2))
        for i, pitch in enumerate(ornaments):
            self.notes.append(Note(self.at + i * brief, brief, pitch))
        late = len(ornaments) * brief
        self.notes += [Note(self.at + late, length - late, p, self.touch) for p in pitches]
        self.touch, self.is_tied = "", False
        self.at += length

    def read(self, text):
        place = 0
        while place < len(text):
            token = TOKEN.match(text, place)
            if not token:
                raise ValueError(f"can't read {text[place:place + 12]!r}")
            place = token.end()
            if token["chord"]:
                self.part.chords.append(read_chord(token["chord"], self.at))
            elif token["triplet"]:
                self.in_triplet = 3
            elif token["tie"]:
                self.is_tied = True
            elif token["note"]:
                halves = int(token["parts"] or 2 ** len(token["halves"]))
                length = self.unit * int(token["count"] or 1) / halves
                if self.in_triplet:
                    self.in_triplet, length = self.in_triplet - 1, length * 2 / 3
                if self.is_after_dot:
                    self.is_after_dot, length = False, length / 2
                self.last = length
                self.add(token["note"], length)
            elif token["dotted"]:
                self.notes = [n._replace(length=n.length * 3 / 2) if n.start + n.length == self.at else n for n in self.notes]
                self.at += self.last / 2
                self.is_after_dot = True
            elif token["bar"]:
                self.altered = {}
                if self.at % self.part.bar:
                    raise ValueError(f"bar {self.at // self.part.bar + 1} does not end where it should")
            self.grace = token["grace"] or self.grace
            self.touch = token["staccato"] or self.touch


def read_play(text):
    part, *words = text.split()
    name, up = re.fullmatch(r"(\w+?)([+-]\d+)?", part).groups()
    loudness, slows, tempo, band = (2, 2), False, 0, []
    for word in words:
        if "=" in word:
            band.append(tuple(word.split("=", 1)))
        elif word == "rit":
            slows = True
        elif word.startswith("@"):
            tempo = float(word[1:])
        else:
            marks = [LOUDNESS[mark] for mark in re.split("[<>]", word)]
            loudness = marks[0], marks[-1]
    return Play(name, int(up or 0), loudness, slows, tempo, band)


class Score:
    """A book of tunes, which are the parts of the piece, and before them the order in which they are played."""

    def __init__(self, path):
        self.path = pathlib.Path(path)
        self.title, self.swing = "", 0.5
        self.parts, self.plays = {}, []
        of_book, of_tune, name, voice, texts = {}, {}, "", "", {}
        for line in self.path.read_text().splitlines():
            line = re.sub("(?<!%)%(?!%).*", "", line).strip()
            field, value = line[:1], line[2:].strip()
            if line.startswith("%%"):
                self.read_order(line[2:])
            elif not line:
                continue
            elif line[1:2] != ":":
                texts[voice] = texts.get(voice, "") + line + "\n"
            elif field == "X":
                self.add_part(name, of_tune, texts)
                of_tune, name, voice, texts = dict(of_book), "", "", {}
            elif field == "T":
                name = value
            elif field == "V":
                voice = value.split()[0]
            elif field == "B":
                self.title = value
            else:
                (of_tune if name else of_book)[field] = value
        self.add_part(name, of_tune, texts)

    def read_order(self, line):
        word, _, rest = line.partition(" ")
        if word == "from":
            self.parts.update(Score(self.path.with_name(rest.strip() + ".abc")).parts)
        elif word == "play":
            self.plays.append(read_play(rest))
        elif word == "swing":
            self.swing = float(rest) / 100

    def add_part(self, name, fields, texts):
        if not name:
            return
        self.parts[name] = part = Part(fields["M"], SHARPS[fields["K"]])
        for voice, text in texts.items():
            reader = Reader(part, Fraction(fields["L"]))
            try:
                reader.read(text)
            except ValueError as error:
                raise SystemExit(f"{self.path.name}, tune {name}, voice {voice or 'without a name'}: {error}") from None
            part.voices[voice] = reader.notes
            part.length = max(part.length, reader.at)
        part.chords.sort()
