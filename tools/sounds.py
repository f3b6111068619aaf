#!/usr/bin/env python3
"""Plays the game's effects into a folder, as the build does when this file has changed: tools/sounds.py /tmp/sounds

A sound is a list of notes: (start in seconds, pitch in Hz or as a name, length, loudness, instrument). The instruments are those of the
music, by their names, and the functions below for what no band plays. A note with several instruments gives the sound as many takes:
"swap/swap_1" and "swap/swap_1_2". Its layout counts them."""
import array
import math
import pathlib
import random
import sys
import tempfile
import wave

sys.path.append(str(pathlib.Path(__file__).resolve().parent / "music"))
from band import INSTRUMENTS  # noqa: E402
from perform import Event, swell, write_midi  # noqa: E402
from render import RATE, play  # noqa: E402


def hz(pitch):
    """A4 is 440 Hz."""
    if not isinstance(pitch, str):
        return pitch
    step = {"C": -9, "D": -7, "E": -5, "F": -4, "G": -2, "A": 0, "B": 2}[pitch[0]] + pitch.count("#") - pitch.count("b")
    return 440 * 2 ** ((step + 12 * (int(pitch[-1]) - 4)) / 12)


# These give the sample at a time of a note of a pitch and a length.
def drop(t, f, length):  # falls by an octave and more
    return math.sin(math.tau * f * length / 3 * (1 - math.exp(-3 * t / length))) * math.exp(-4 * t / length)


def rise(t, f, length):
    return math.sin(math.tau * f * t * (1 + t / length)) * math.sin(math.pi * t / length)


def make_noise(color, fall):
    """Noise that gets darker with a greater color."""
    chance, held = random.Random(7), 0.0

    def noise(t, f, length):
        nonlocal held
        held += (chance.uniform(-1, 1) - held) / color
        return held * math.sqrt(color) * math.exp(-fall * t / length)

    return noise


def air(t, f, length):  # a whoosh
    return noise_air(t, f, length) * math.sin(math.pi * t / length) ** 2


noise_air, crash, blast, dust = make_noise(5, 0), make_noise(14, 6), make_noise(4, 5), make_noise(2.5, 8)


def run(pitches, pace, length, loudness, instrument, start=0.0):
    return [(start + i * pace, pitch, length, loudness, instrument) for i, pitch in enumerate(pitches.split())]


def hit(start, loudness, drum):
    return start, 0, 0.1, loudness, drum


# All tunes keep to C D E G A: these notes are in every key of the music.
SOUNDS = {
    # windows
    "ui/button_click": [hit(0, 0.6, "woodblock")],
    "ui/window_open": [(0, 0, 0.22, 0.12, air), *run("G4 C5", 0.07, 0.2, 0.5, "pizzicato", 0.05)],
    "ui/window_close": [(0, 0, 0.2, 0.1, air), *run("C5 G4", 0.06, 0.16, 0.5, "pizzicato")],
    "ui/dialog_appear": run("E5 A5", 0.08, 0.35, 0.5, "celesta"),
    "ui/fan_open": [(0, 0, 0.5, 0.3, air), *(hit(0.1 + i * 0.045, 0.08 + 0.02 * i, "castanets") for i in range(7))],
    "ui/fan_close": [(0, 0, 0.45, 0.3, air), *(hit(0.08 + i * 0.04, 0.2 - 0.02 * i, "castanets") for i in range(7)),
                     hit(0.37, 0.5, "castanets")],
    "ui/loading_book_open": [(0, 0, 0.35, 0.3, air), (0.25, 0, 0.3, 0.25, air), hit(0.45, 0.4, "lowblock")],
    "ui/buy": [*run("G6 C7", 0.07, 0.5, 0.6, "glockenspiel"), hit(0.07, 0.25, "bells")],
    "ui/getting_extra_moves": [*run("C5 E5 G5 C6", 0.08, 0.5, 0.6, "harp"), (0.24, "C7", 0.5, 0.4, "glockenspiel")],
    "ui/booster_fly": [(0, 0, 0.4, 0.2, air), *run("C5 D5 E5 G5 A5 C6 D6", 0.045, 0.3, 0.3, "harp", 0.03)],
    "ui/win_reward_fly": [(0, 0, 0.5, 0.12, air), *run("G5 C6 E6 G6 C7", 0.07, 0.4, 0.5, "celesta")],
    # The house's wave, in C
    "ui/level_win": [
        *((at, pitch, length, loudness, player)
          for player, loudness, pitches in (("trumpet", 0.9, "E5 D5 C5 G5"), ("clarinet", 0.6, "C5 A4 G4 E5"), ("glockenspiel", 0.35, "E6 D6 C6"))
          for (at, length), pitch in zip(((0, 0.36), (0.39, 0.11), (0.52, 0.22), (0.78, 1.25)), pitches.split())),
        *run("C6 E6 G6 C7", 0.07, 0.6, 0.6, "glockenspiel", 0.78), hit(0.78, 0.2, "triangle"),
        *((at, pitch, 0.6, 0.6, "harp") for at, pitch in ((0, "C4"), (0.52, "G3"), (0.78, "C3"), (0.8, "G4"), (0.82, "C5"))),
    ],
    "ui/level_lose": [*run("G4 E4 D4", 0.22, 0.2, 0.6, "clarinet"), (0.7, "C4", 0.6, 0.6, "clarinet"),
                      *run("C4 G3 A3 C3", 0.22, 0.4, 0.5, "pizzicato")],
    "ui/heart_collection/cards_fly": [(0, 0, 0.18, 0.3, air), (0.04, 400, 0.14, 0.1, rise)],
    "ui/heart_collection/card_flip": [hit(0, 0.3, "castanets"), (0.05, "E6", 0.3, 0.4, "celesta")],
    "ui/heart_collection/card_convert_to_stamp": [(0, 700, 0.2, 0.15, drop), hit(0.18, 0.7, "lowblock"), hit(0.18, 0.2, "kick"),
                                                 (0.18, 0, 0.12, 0.3, dust)],
    "ui/heart_collection/get_delivery": run("G5 A5 D6 G6", 0.12, 0.6, 0.5, "musicbox"),
    "ui/star": [(0, "C6", 0.3, 0.4, "glockenspiel"), (0.08, "G6", 0.7, 0.6, "glockenspiel"), (0.08, "C6", 0.7, 0.35, "harp")],
    # the board
    "swap/swap_1": [(0, 0, 0.12, 0.15, air), (0.03, "G4", 0.08, 0.4, ("marimba", "pizzicato"))],
    "swap/swap_2": [hit(0, 0.5, "lowblock"), hit(0.09, 0.4, "lowblock")],
    "swap/shuffle_1": [(0, 0, 0.7, 0.15, air), *run("C5 E5 D5 G5 E5 A5 G5 C6 A5", 0.07, 0.1, 0.5, "marimba")],
    **{f"match/match_{i + 1}": [(0, p, 0.3, 0.8, ("marimba", "kalimba", "vibraphone")),
                                (0, 2 * hz(p), 0.3, 0.3, ("glockenspiel", "celesta", "harp"))]
       for i, p in enumerate("C5 D5 E5 G5 A5 C6 D6 E6".split())},
    "match/praise_1": run("G5 C6 E6", 0.07, 0.5, 0.5, "celesta"),
    "match/praise_2": [*run("G5 C6 E6 G6", 0.07, 0.6, 0.5, "celesta"), (0.21, "C5", 0.6, 0.5, "harp")],
    "match/praise_3": [*run("G5 C6 E6 G6 C7", 0.07, 0.8, 0.5, "celesta"), *((0.42, p, 1, 0.4, "harp") for p in ("C4", "G4", "C5", "E5")),
                       (0.42, "C7", 0.8, 0.4, "glockenspiel")],
    "bombs/line": [(0, 0, 0.45, 0.35, dust), (0, 900, 0.4, 0.15, drop), *run("C7 A6 G6 E6 D6 C6 A5 G5", 0.03, 0.1, 0.3, ("xylophone", "marimba"))],
    "bombs/bomb": [(0, 0, 0.9, 0.3, crash), (0, 0, 0.7, 0.6, blast), (0, 700, 0.5, 0.2, drop), hit(0, 0.3, "kick"),
                   (0, "C4", 0.2, 0.3, "marimba")],
    "bombs/rocket": [(0, 350, 0.5, 0.15, rise), (0, 0, 0.5, 0.3, air)],
    "bombs/rainbow_boom": [*run("C5 D5 E5 G5 A5 C6 D6 E6 G6 A6 C7", 0.03, 0.5, 0.4, "harp"), (0.33, "C7", 0.6, 0.4, "glockenspiel"),
                           (0.1, 0, 0.7, 0.2, dust)],
    "chips/box": [hit(0, 0.7, ("lowblock", "woodblock")), hit(0.05, 0.3, "lowblock"), (0, "C4", 0.1, 0.3, "marimba"),
                  (0, 0, 0.2, 0.4, dust)],
    "chips/ice": [hit(0, 0.2, "triangle"), *run("A7 E7", 0.025, 0.1, 0.4, ("glockenspiel", "celesta")), (0, 0, 0.1, 0.2, dust)],
    "chips/key": run("A5 E6", 0.06, 0.4, 0.5, "glockenspiel"),
    "chips/plate": [hit(0, 0.4, "triangle"), (0.03, 0, 0.15, 0.2, dust)],
    "chips/stone": [hit(0, 0.6, ("lowblock", "woodblock")), hit(0, 0.2, "sidestick"), (0, 0, 0.25, 0.5, blast),
                    (0, "C4", 0.1, 0.4, ("xylophone", "marimba"))],
    "chips/pot": [(0, "E5", 0.1, 0.6, ("xylophone", "marimba")), hit(0, 0.4, "sidestick"), (0, 0, 0.12, 0.1, dust)],
    "chips/soft": [(0, 420, 0.16, 0.1, drop), (0, 0, 0.12, 0.04, air), (0, "E4", 0.1, 0.5, ("kalimba", "pizzicato"))],
    "chips/collected": [(0, "E6", 0.14, 0.4, ("celesta", "glockenspiel"))],
    "house/sweep": [hit(0, 0.8, "sweep"), hit(0.28, 0.6, "sweep"), (0, 0, 0.3, 0.15, air), (0.16, 0, 0.4, 0.15, air)],
    "house/restore": [hit(0, 0.4, "lowblock"), *run("C5 E5 G5 C6 E6", 0.07, 0.6, 0.5, "harp", 0.05), (0.33, "C7", 0.6, 0.3, "glockenspiel")],
    "bombs/made": run("G5 D6", 0.05, 0.25, 0.5, "celesta"),
    # cutscenes
    "ui/speech_bubble": [(0, "E5", 0.1, 0.5, "pizzicato"), (0.06, "A5", 0.12, 0.4, "pizzicato")],
    "ui/page_turn": [(0, 0, 0.18, 0.4, air), (0.12, 0, 0.16, 0.25, dust)],
    "ui/unlock_new_room": [hit(0, 0.6, "lowblock"), hit(0.1, 0.6, "woodblock"), *run("C4 G4 C5 E5 G5 C6", 0.08, 0.9, 0.6, "harp", 0.25),
                           (0.65, "G4", 0.9, 0.6, "horn"), (0.65, "E6", 0.9, 0.4, "glockenspiel")],
    "cutscene/drama_appear_sfx": [*((0, p, 1.2, 0.5, "strings") for p in ("A3", "C4", "E4")), (0.2, "A5", 1, 0.5, "musicbox")],
    "cutscene/gavel": [note for at in (0, 0.5, 1) for note in (hit(at, 0.9, "lowblock"), (at, "C4", 0.1, 0.4, "marimba"))],
    # mini-events
    "ui/furniture_choose": [hit(0, 0.4, "lowblock"), (0.06, "G5", 0.3, 0.5, "marimba")],
    "ui/winstreak_bee_ribbon": run("E5 G5 C6", 0.08, 0.4, 0.5, "celesta"),
    "ui/orphan_baby/win_laugh": [(0, 620, 0.16, 0.35, rise), (0.18, 700, 0.16, 0.35, rise), (0.36, 800, 0.3, 0.4, rise)],
    "ui/orphan_baby/fail_cry": [(0, 900, 0.4, 0.35, drop), (0.5, 820, 0.45, 0.35, drop)],
    "ui/nestling/wings_flapping": [(at, 0, 0.12, 0.35, air) for at in (0, 0.13, 0.26, 0.39)],
    "ui/nestling/landing1": [(0, "C5", 0.1, 0.5, "pizzicato"), (0.02, 0, 0.1, 0.1, dust)],
    "ui/nestling/landing_final": run("C6 E6 G6 C7", 0.09, 0.5, 0.5, "glockenspiel"),
    "cutscene/nestling/chirps/chirp1": run("G7 E7 G7", 0.07, 0.08, 0.2, rise),
    "cutscene/nestling/chirps/chirp2": run("E7 C7 A6", 0.1, 0.12, 0.2, drop),
    "ui/waterlily/screen_goldpile_appear": [hit(0, 0.4, "bells"), *run("E6 G6 A6 E7", 0.06, 0.4, 0.5, "glockenspiel")],
    "ui/waterlily/screen_goldpile_tap": [hit(0, 0.3, "bells"), *run("A6 E7", 0.05, 0.25, 0.5, "glockenspiel")],
    "ui/waterlily/screen_avatars_appear": run("C5 D5 E5 G5 A5 C5 D5 E5 G5 A5 C5 D5", 0.09, 0.1, 0.5, "pizzicato"),
    "ui/waterlily/screen_waterlily_tap": [(0, 520, 0.12, 0.35, drop)],
    "ui/waterlily/waterlily_splash": [(0, 0, 0.5, 0.6, dust), (0, 700, 0.25, 0.4, drop), (0.12, 500, 0.2, 0.3, drop)],
    **{f"ui/waterlily/avatar_jump/jump{i + 1}": [(0, p, 0.1, 0.6, "pizzicato"), (0.02, 0, 0.08, 0.1, dust)]
       for i, p in enumerate("C4 D4 E4 G4 A4 C5 D5 E5 G5 A5".split())},
    "ui/train_travel23/train_horn": [(at, p, length, 0.6, "harmonica") for at, length in ((0, 0.4), (0.55, 0.7)) for p in ("D5", "G5")],
    "ui/train_travel23/train_pullback": [(i * 0.18, 0, 0.14, 0.4, air) for i in range(7)],
    "ui/train_travel23/train_passby": [hit(i * 0.16, 0.4 + 0.2 * (i % 2), "lowblock") for i in range(14)],
    "ui/daily_reward_unpack_sfx": [hit(0, 0.4, "lowblock"), *run("G5 C6 E6 G6", 0.09, 0.5, 0.5, "celesta", 0.25)],
    # competitions
    "ui/royal_regata/regata_window_open": [(0, 0, 0.9, 0.2, air), *run("G4 C5 G5 E5", 0.13, 0.5, 0.5, "harp", 0.2)],
    "ui/royal_regata/yacht_rowing": [note for at in (0, 0.5, 1) for note in ((at, 0, 0.3, 0.35, air), (at + 0.2, 380, 0.12, 0.25, drop))],
    "ui/nestling/landing2": [(0, "C5", 0.1, 0.5, "pizzicato"), *run("G5 C6", 0.08, 0.4, 0.5, "glockenspiel", 0.05)],
    "cutscene/flower_fest_fireworks_sfx": [note for at, f, p in ((0, 420, "G6"), (0.35, 520, "C7"), (0.6, 460, "A6"))
                                           for note in ((at, f, 0.3, 0.25, rise), (at + 0.3, 0, 0.5, 0.5, crash),
                                                        (at + 0.32, p, 0.4, 0.3, "glockenspiel"))],
    # live events and seasons
    "ui/furniture_place": [hit(0, 0.6, "lowblock"), (0, "C4", 0.14, 0.6, "marimba"), *run("E5 A5", 0.07, 0.4, 0.4, "harp", 0.08)],
    "cutscene/big_decor_placing": [hit(0, 0.3, "kick"), hit(0, 0.6, "lowblock"), (0, 0, 0.35, 0.3, blast),
                                   *run("C5 G5 C6", 0.09, 0.6, 0.5, "harp", 0.15)],
    "cutscene/item_taking": [(0, "E5", 0.1, 0.5, "pizzicato"), (0.06, "A5", 0.2, 0.5, "pizzicato")],
    "cutscene/plant_leaves_sfx": [*((at, 0, 0.16, 0.3, dust) for at in (0, 0.1, 0.24)), (0.3, "E5", 0.4, 0.5, "harp")],
    "special_chips/soap/bubble2": [(0, 560, 0.1, 0.4, rise), (0.09, "G6", 0.05, 0.3, "xylophone")],
    "special_chips/color_tray/damage": [(0, 340, 0.14, 0.3, drop), (0.02, 0, 0.2, 0.2, dust)],
    "ui/events_ui/items_lock_replace": [hit(0, 0.4, "woodblock"), hit(0.07, 0.4, "lowblock"), (0.12, "E6", 0.4, 0.5, "celesta")],
    "ui/mahjong/mahjong_level_start": [hit(i * 0.045, 0.4 + 0.1 * (i % 3), ("castanets", "woodblock", "lowblock")[i % 3]) for i in range(12)],
    "ui/mahjong/mahjong_level_win": [*run("D5 E5 G5 A5 D6", 0.1, 0.8, 0.6, "harp"), *run("A5 D6", 0.1, 0.8, 0.4, "glockenspiel", 0.4)],
    "ui/mahjong/mahjong_tip_sfx": run("A5 D6", 0.1, 0.4, 0.5, "musicbox"),
    "ui/mahjong/mahjong_wrongmove_sfx": run("D4 C4", 0.1, 0.1, 0.6, "marimba"),
}

# They go on for as long as the player is near.
AMBIENCE = {
    "ambient/birds": [note for start, pitches in ((0.4, "E7 G7 E7"), (2.1, "C7 C7 D7 G7"), (3.0, "A6 E7"), (5.6, "G7 E7 G7 E7 C7"), (8.2, "D7 F7"))
                      for note in run(pitches, 0.13, 0.09, 0.14, rise, start)],
    "ambient/rain": [(0, 0, 6, 0.1, make_noise(4, 0)), *((0.3 + i * 0.71, 900 + 170 * (i % 3), 0.08, 0.12, drop) for i in range(8))],
    "location_ambient/idle/regata_ui_ambient": [*((i * 2.5, 0, 2.9, 0.16, air) for i in range(4)),
                                                *run("E7 D7 E7", 0.16, 0.14, 0.08, drop, 1.4), *run("D7 E7", 0.2, 0.14, 0.07, drop, 6.3)],
}

# How loud the loudest tenth of a second is without its bass, in dB below full scale. The first beginning that fits counts. The music lies at -20.
LOUDNESS = {"ui/level_win": -14, "ui/unlock_new_room": -16, "ui/mahjong/mahjong_level_win": -16, "ui/level_lose": -18, "ui/star": -21,
            "bombs/made": -20, "bombs/rocket": -21, "bombs/": -17, "cutscene/flower": -16, "cutscene/big_decor": -16, "cutscene/": -19,
            "match/": -18, "chips/collected": -23, "chips/": -19, "special_chips/": -19, "house/": -19, "swap/": -23,
            "ui/button_click": -25, "ui/speech_bubble": -26, "ui/page": -24, "ui/window": -25, "ui/fan": -23, "ui/dialog": -23,
            "ui/": -20, "ambient/rain": -38, "ambient/": -32, "location_ambient/": -32}
RING = 0.8  # seconds after its last note in which a sound fades
PAUSE = 1.0  # seconds in which the room falls silent before the next one
OWN_RATE = RATE // 2  # of the functions above


def takes(sounds):
    for name, notes in sounds.items():
        for take in range(max(len(player) if isinstance(player, tuple) else 1 for *_, player in notes)):
            yield name + (f"_{take + 1}" if take else ""), [
                (*note, player[take] if isinstance(player, tuple) else player) for *note, player in notes]


def strike(channel, player, at, pitch, length, loudness):
    """The events of one note."""
    instrument, end = INSTRUMENTS[player], at + length
    key = instrument.drum or round(69 + 12 * math.log2(hz(pitch) / 440))
    force = round(127 * math.sqrt(loudness) * (instrument.level / 100 if instrument.drum else 1))
    yield Event(at, bytes((0x90 | channel, key, force)))
    yield Event(end, bytes((0x80 | channel, key, 0)))
    if instrument.sings and length > 0.3:
        yield from swell(channel, at, end, 108)
    else:
        yield Event(at, bytes((0xB0 | channel, 11, 108)))


def play_band(sounds):
    """The band plays its notes of all sounds in one go. Gives each sound's part of that, both sides in turn."""
    players = dict.fromkeys(player for notes in sounds.values() for *_, player in notes if isinstance(player, str))
    free = [channel for channel in range(16) if channel != 9]  # the drums' one
    channels = {player: 9 if INSTRUMENTS[player].drum else free.pop(0) for player in players}
    near = ((10, 64), (91, 24))  # in the middle, and with little of the room
    events = [Event(0, bytes((0xB0 | channel, *control))) for channel in channels.values() for control in near]
    parts, at = {}, 0.0
    for name, notes in sounds.items():
        notes = [note for note in notes if note[4] in channels]
        if not notes:
            continue
        for start, pitch, length, loudness, player in notes:
            events += strike(channels[player], player, at + start, pitch, length, loudness)
        end = at + max(start + length for start, _, length, *_ in notes) + RING
        events += [Event(end, bytes((0xB0 | channel, 120, 0))) for channel in channels.values()]
        parts[name] = slice(2 * round(at * RATE), 2 * round(end * RATE))
        at = end + PAUSE
    with tempfile.NamedTemporaryFile(suffix=".mid") as midi:
        write_midi(pathlib.Path(midi.name), channels, sorted(events), at + 1)
        sound = play(midi.name, at)
    return {name: sound[part] for name, part in parts.items()}


def play_own(notes):
    """What no band plays. A sample is between -1 and 1."""
    notes = [note for note in notes if callable(note[4])]
    frames = [0.0] * int(OWN_RATE * max((start + length for start, _, length, *_ in notes), default=0))
    for start, pitch, length, loudness, instrument in notes:
        first, f = int(start * OWN_RATE), hz(pitch)
        count = min(int(length * OWN_RATE), len(frames) - first)
        for i in range(count):
            edge = min(1, i / (0.002 * OWN_RATE), (count - i) / (0.01 * OWN_RATE))  # without it, it would click
            frames[first + i] += loudness * instrument(i / OWN_RATE, f, length) * edge
    return frames


def mix(band, own):
    """Both together, up to where nothing is heard any more."""
    sound = [x / 12000 for x in band]  # so notes of both kinds are equally loud
    fade = round(2 * RATE * RING)
    for i in range(fade):
        sound[i - fade] *= (1 - i / fade) ** 2
    sound += [0.0] * (4 * len(own) - len(sound))
    for i, (here, following) in enumerate(zip(own, own[1:] + [0.0])):
        between = (here + following) / 2
        for place, x in enumerate((here, here, between, between), 4 * i):
            sound[place] += x
    silence = max(sound) / 300
    while max(map(abs, sound[-100:])) < silence:
        del sound[-100:]
    return sound


def without_bass(sound, second):
    """What a small speaker plays, and what an ear hears best: ever less below 250 Hz."""
    slowness, bass, heard = second / (math.tau * 250), 0.0, []
    for x in sound:
        bass += (x - bass) / slowness
        heard.append(x - bass)
    return heard


def level(name, sound, second):
    """Brings a sound to the loudness of its kind, whatever plays it. `second` is how many samples that has."""
    loudness = next(loud for kind, loud in LOUDNESS.items() if name.startswith(kind))
    step, every = second // 100, 3
    heard = without_bass(sound, second)
    hundredths = [sum(x * x for x in heard[i:i + step:every]) for i in range(0, len(heard), step)]
    loudest = max(sum(hundredths[i:i + 10]) for i in range(len(hundredths))) / (10 * step / every)
    gain = 32767 * min(10 ** (loudness / 20) / math.sqrt(loudest), 0.9 / max(max(sound), -min(sound)))
    return array.array("h", [int(x * gain) for x in sound])


def main(folder):
    sounds = dict(takes(SOUNDS | AMBIENCE))
    band = play_band(sounds)
    for name, notes in sounds.items():
        sound, rate, sides = play_own(notes), OWN_RATE, 1
        if name in band:
            sound, rate, sides = mix(band[name], sound), RATE, 2
        file = pathlib.Path(folder) / f"{name}.wav"
        file.parent.mkdir(parents=True, exist_ok=True)
        with wave.open(str(file), "wb") as written:
            written.setparams((sides, 2, rate, 0, "NONE", None))
            written.writeframes(level(name, sound, rate * sides))


if __name__ == "__main__":
    main(*sys.argv[1:])
