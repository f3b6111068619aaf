#!/usr/bin/env python3
"""Makes the sounds below content/sounds/ and their layouts. Run it after changing one; the files are kept.

A sound is a list of notes: (start in seconds, pitch in Hz or as a name, length, loudness, instrument)."""
import json
import math
import pathlib
import random
import struct

CONTENT = pathlib.Path(__file__).resolve().parent.parent / "content"
RATE = 22050
AMBIENCE_RATE = 16000


def hz(pitch):
    """A4 is 440 Hz."""
    if not isinstance(pitch, str):
        return pitch
    step = {"C": -9, "D": -7, "E": -5, "F": -4, "G": -2, "A": 0, "B": 2}[pitch[0]] + pitch.count("#") - pitch.count("b")
    return 440 * 2 ** ((step + 12 * (int(pitch[-1]) - 4)) / 12)


# Instruments give the sample at a time of a note of a pitch and a length.
def bell(t, f, length):
    return (math.sin(math.tau * f * t) + 0.4 * math.sin(math.tau * f * 2.76 * t) * math.exp(-9 * t)) * math.exp(-5 * t / length)


def music_box(t, f, length):
    ring = math.sin(math.tau * f * t) + 0.35 * math.sin(math.tau * f * 2 * t) * math.exp(-4 * t)
    return (ring + 0.18 * math.sin(math.tau * f * 5.4 * t) * math.exp(-22 * t)) * math.exp(-3.2 * t / length)


def wood(t, f, length):
    return (math.sin(math.tau * f * t) + 0.5 * math.sin(math.tau * f * 3.9 * t) * math.exp(-60 * t)) * math.exp(-11 * t / length)


def pad(t, f, length):
    swell = min(1, t / 0.35, max(0, (length - t) / 0.5))
    return sum(math.sin(math.tau * f * d * t) / 3 for d in (0.998, 1, 1.003)) * swell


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


noise_air, crash, dust = make_noise(5, 0), make_noise(14, 6), make_noise(2.5, 8)


def sum_up(notes, rate):
    frames = [0.0] * int(rate * max(start + length for start, _, length, *_ in notes))
    for start, pitch, length, loudness, instrument in notes:
        first, f = int(start * rate), hz(pitch)
        for i in range(min(int(length * rate), len(frames) - first)):
            frames[first + i] += loudness * instrument(i / rate, f, length) * min(1, i / (0.002 * rate))
    return frames


def render(notes, rate):
    frames = sum_up(notes, rate)
    return finish(frames, rate, 0.9 / max(1.0, max(map(abs, frames))))


# How loud the loudest tenth of a second is, in dB below full scale. The first beginning that fits counts. The music lies at -20.
LOUDNESS = {"ui/level_win": -15, "ui/unlock_new_room": -16, "ui/mahjong/mahjong_level_win": -16, "ui/level_lose": -18, "ui/star": -21,
            "bombs/made": -25, "bombs/": -16, "cutscene/flower": -16, "cutscene/big_decor": -16, "cutscene/": -19,
            "match/": -18, "chips/collected": -23, "chips/": -19, "special_chips/": -19, "house/": -19, "swap/": -23,
            "ui/button_click": -25, "ui/speech_bubble": -26, "ui/page": -24, "ui/window": -25, "ui/fan": -23, "ui/dialog": -23,
            "ui/": -20, "ambient/rain": -38, "ambient/": -32, "location_ambient/": -32}


def level(name, notes, rate):
    """Brings a sound to the loudness of its kind, whatever its instruments."""
    loudness = next(loud for kind, loud in LOUDNESS.items() if name.startswith(kind))
    frames, tenth, sums = sum_up(notes, rate), rate // 10, [0.0]
    for x in frames + [0.0] * tenth:
        sums.append(sums[-1] + x * x)
    loudest = max(sums[i + tenth] - sums[i] for i in range(0, len(frames), 50))
    return finish(frames, rate, min(10 ** (loudness / 20) / math.sqrt(loudest / tenth), 0.9 / max(map(abs, frames))))


def finish(frames, rate, gain):
    tail = int(0.01 * rate)
    return [int(32767 * x * gain * min(1, (len(frames) - i) / tail)) for i, x in enumerate(frames)]


def chunk(name, data):
    return name + struct.pack("<I", len(data)) + data + b"\0" * (len(data) % 2)


def wav(frames, rate):
    form = struct.pack("<HHIIHH", 1, 1, rate, rate * 2, 2, 16)
    return chunk(b"RIFF", b"WAVE" + chunk(b"fmt ", form) + chunk(b"data", struct.pack(f"<{len(frames)}h", *frames)))


STEPS = [
    7, 8, 9, 10, 11, 12, 13, 14, 16, 17, 19, 21, 23, 25, 28, 31, 34, 37, 41, 45, 50, 55, 60, 66, 73, 80, 88, 97, 107, 118, 130, 143, 157, 173,
    190, 209, 230, 253, 279, 307, 337, 371, 408, 449, 494, 544, 598, 658, 724, 796, 876, 963, 1060, 1166, 1282, 1411, 1552, 1707, 1878,
    2066, 2272, 2499, 2749, 3024, 3327, 3660, 4026, 4428, 4871, 5358, 5894, 6484, 7132, 7845, 8630, 9493, 10442, 11487, 12635, 13899,
    15289, 16818, 18500, 20350, 22385, 24623, 27086, 29794, 32767]


def packed_wav(frames, rate, block=1024):
    """IMA ADPCM: a quarter of the size, for what goes on for long."""
    per_block = (block - 4) * 2 + 1
    frames += [0] * (-len(frames) % per_block)
    data, index = bytearray(), 0
    for at in range(0, len(frames), per_block):
        value = frames[at]
        data += struct.pack("<hBB", value, index, 0)
        codes = []
        for frame in frames[at + 1:at + per_block]:
            step, difference, code = STEPS[index], frame - value, 0
            if difference < 0:
                code, difference = 8, -difference
            change = step >> 3
            for bit, part in ((4, step), (2, step >> 1), (1, step >> 2)):
                if difference >= part:
                    code, difference, change = code | bit, difference - part, change + part
            value = max(-32768, min(32767, value - change if code & 8 else value + change))
            index = max(0, min(88, index + (-1, -1, -1, -1, 2, 4, 6, 8)[code & 7]))
            codes.append(code)
        data += bytes(low | high << 4 for low, high in zip(codes[::2], codes[1::2]))
    form = struct.pack("<HHIIHHHH", 0x11, 1, rate, rate * block // per_block, block, 4, 2, per_block)
    return chunk(b"RIFF", b"WAVE" + chunk(b"fmt ", form) + chunk(b"fact", struct.pack("<I", len(frames))) + chunk(b"data", bytes(data)))


def run(pitches, pace, length, loudness, instrument, start=0.0):
    return [(start + i * pace, pitch, length, loudness, instrument) for i, pitch in enumerate(pitches)]


SOUNDS = {
    # windows
    "ui/button_click": [(0, 880, 0.07, 0.7, wood), (0, 0, 0.02, 0.2, dust)],
    "ui/window_open": [(0, 0, 0.22, 0.35, air), *run(["G4", "C5"], 0.07, 0.2, 0.3, wood, 0.05)],
    "ui/window_close": [(0, 0, 0.2, 0.3, air), *run(["C5", "G4"], 0.06, 0.16, 0.3, wood)],
    "ui/dialog_appear": run(["E5", "A5"], 0.08, 0.35, 0.35, bell),
    "ui/fan_open": [(0, 0, 0.5, 0.5, air)],
    "ui/fan_close": [(0, 0, 0.45, 0.45, air), (0.36, 300, 0.1, 0.4, wood)],
    "ui/loading_book_open": [(0, 0, 0.35, 0.4, air), (0.25, 0, 0.3, 0.35, air), (0.45, 160, 0.15, 0.5, wood)],
    "ui/buy": [(0, "E6", 0.3, 0.4, bell), (0.07, "B6", 0.5, 0.45, bell)],
    "ui/getting_extra_moves": run(["C5", "E5", "G5", "C6"], 0.08, 0.5, 0.4, bell),
    "ui/booster_fly": [(0, 500, 0.4, 0.3, rise), (0, 0, 0.4, 0.3, air)],
    "ui/win_reward_fly": [*run(["G5", "C6", "E6", "G6", "C7"], 0.07, 0.3, 0.3, bell), (0, 0, 0.5, 0.2, air)],
    "ui/level_win": [*run(["C5", "E5", "G5"], 0.11, 0.5, 0.4, bell), *((0.36, p, 1.3, 0.35, bell) for p in ("C5", "E5", "G5", "C6"))],
    "ui/level_lose": run(["G4", "F#4", "F4", "E4"], 0.2, 0.6, 0.45, music_box),
    "ui/heart_collection/cards_fly": [(0, 400, 0.18, 0.18, rise)],
    "ui/heart_collection/card_flip": [(0, "A5", 0.08, 0.4, wood), (0.05, "E6", 0.3, 0.25, bell)],
    "ui/heart_collection/card_convert_to_stamp": [(0, 700, 0.2, 0.3, drop), (0.18, "D4", 0.12, 0.5, wood)],
    "ui/heart_collection/get_delivery": run(["G5", "B5", "D6", "G6"], 0.12, 0.6, 0.35, bell),
    "ui/star": [(0, "C6", 0.3, 0.3, bell), (0.08, "G6", 0.7, 0.45, bell)],
    # the board
    "swap/swap_1": [(0, 0, 0.12, 0.35, air), (0.03, 520, 0.08, 0.3, wood)],
    "swap/swap_2": [(0, 300, 0.09, 0.5, wood), (0.09, 250, 0.1, 0.5, wood)],
    "swap/shuffle_1": [(i * 0.07, 300 + 60 * (i % 4), 0.09, 0.35, wood) for i in range(9)] + [(0, 0, 0.7, 0.3, air)],
    **{f"match/match_{i + 1}": [(0, p, 0.35, 0.45, bell), (0, hz(p) / 2, 0.12, 0.3, wood)]
       for i, p in enumerate(["C5", "D5", "E5", "G5", "A5", "C6", "D6", "E6"])},
    "match/praise_1": run(["G5", "C6", "E6"], 0.07, 0.5, 0.28, bell),
    "match/praise_2": run(["G5", "C6", "E6", "G6"], 0.07, 0.6, 0.28, bell),
    "match/praise_3": [*run(["G5", "C6", "E6", "G6", "C7"], 0.07, 0.8, 0.28, bell), *((0.42, p, 1, 0.2, bell) for p in ("C5", "E5", "G5"))],
    "bombs/line": [(0, 0, 0.45, 0.6, dust), (0, 900, 0.4, 0.4, drop)],
    "bombs/bomb": [(0, 0, 0.6, 0.9, crash), (0, 260, 0.4, 0.8, drop)],
    "bombs/rocket": [(0, 350, 0.5, 0.3, rise), (0, 0, 0.5, 0.4, air)],
    "bombs/rainbow_boom": [*run(["C6", "E6", "G6", "B6", "D7"], 0.05, 0.5, 0.3, bell), (0.1, 0, 0.7, 0.5, dust)],
    "chips/box": [(0, 190, 0.12, 0.7, wood), (0, 0, 0.14, 0.5, dust)],
    "chips/ice": [(0, 2600, 0.12, 0.3, bell), (0.02, 3400, 0.15, 0.25, bell), (0, 0, 0.1, 0.4, dust)],
    "chips/key": run(["B5", "E6"], 0.06, 0.4, 0.4, bell),
    "chips/plate": [(0, 1800, 0.25, 0.35, bell), (0.03, 0, 0.15, 0.4, dust)],
    "chips/stone": [(0, 130, 0.14, 0.6, wood), (0, 0, 0.2, 0.5, crash)],
    "chips/pot": [(0, 640, 0.12, 0.4, wood), (0, 0, 0.12, 0.25, dust)],
    "chips/soft": [(0, 420, 0.16, 0.35, drop), (0, 0, 0.12, 0.2, air)],
    "chips/collected": [(0, "E6", 0.14, 0.16, bell)],
    "house/sweep": [(0, 0, 0.3, 0.35, air), (0.16, 0, 0.4, 0.3, air), (0.1, 0, 0.3, 0.15, dust)],
    "house/restore": [(0, 180, 0.12, 0.4, wood)] + run(["C5", "E5", "G5", "C6", "E6"], 0.07, 0.6, 0.22, bell, 0.05),
    "bombs/made": run(["G5", "D6"], 0.05, 0.25, 0.3, bell),
    # cutscenes
    "ui/speech_bubble": [(0, 420, 0.1, 0.4, rise), (0.07, "E5", 0.12, 0.25, wood)],
    "ui/page_turn": [(0, 0, 0.18, 0.4, air), (0.12, 0, 0.16, 0.25, dust)],
    "ui/unlock_new_room": [(0, 240, 0.08, 0.6, wood), (0.1, 320, 0.08, 0.6, wood), *run(["C5", "F5", "A5", "C6"], 0.1, 0.9, 0.35, bell, 0.25)],
    "cutscene/drama_appear_sfx": [(0, p, 1.2, 0.25, pad) for p in ("A3", "C4", "E4")] + [(0.2, "B5", 1, 0.3, music_box)],
    "cutscene/gavel": [(at, 170, 0.16, 0.9, wood) for at in (0, 0.5, 1)],
    # mini-events
    "ui/furniture_choose": [(0, 300, 0.1, 0.5, wood), (0.06, "G5", 0.3, 0.3, bell)],
    "ui/winstreak_bee_ribbon": run(["E5", "G5", "C6"], 0.08, 0.4, 0.35, bell),
    "ui/orphan_baby/win_laugh": [(0, 620, 0.16, 0.35, rise), (0.18, 700, 0.16, 0.35, rise), (0.36, 800, 0.3, 0.4, rise)],
    "ui/orphan_baby/fail_cry": [(0, 900, 0.4, 0.35, drop), (0.5, 820, 0.45, 0.35, drop)],
    "ui/nestling/wings_flapping": [(at, 0, 0.12, 0.35, air) for at in (0, 0.13, 0.26, 0.39)],
    "ui/nestling/landing1": [(0, 420, 0.1, 0.3, drop), (0.02, 0, 0.1, 0.2, dust)],
    "ui/nestling/landing_final": run(["C6", "E6", "G6", "C7"], 0.09, 0.5, 0.3, bell),
    "cutscene/nestling/chirps/chirp1": run(["G7", "E7", "G7"], 0.07, 0.08, 0.2, rise),
    "cutscene/nestling/chirps/chirp2": run(["E7", "C7", "A6"], 0.1, 0.12, 0.2, drop),
    "ui/waterlily/screen_goldpile_appear": [(0, 0, 0.3, 0.3, dust), *run(["E6", "G6", "B6", "E7"], 0.06, 0.4, 0.25, bell)],
    "ui/waterlily/screen_goldpile_tap": run(["B6", "E7"], 0.05, 0.25, 0.3, bell),
    "ui/waterlily/screen_avatars_appear": [(i * 0.09, 380 + 40 * (i % 5), 0.09, 0.3, drop) for i in range(12)],
    "ui/waterlily/screen_waterlily_tap": [(0, 520, 0.12, 0.35, drop)],
    "ui/waterlily/waterlily_splash": [(0, 0, 0.5, 0.6, dust), (0, 700, 0.25, 0.4, drop), (0.12, 500, 0.2, 0.3, drop)],
    **{f"ui/waterlily/avatar_jump/jump{i + 1}": [(0, 300 + 34 * i, 0.11, 0.35, drop), (0.02, 0, 0.08, 0.15, dust)] for i in range(10)},
    "ui/train_travel23/train_horn": [(0, p, 0.5, 0.2, pad) for p in ("D5", "F#5")] + [(0.55, p, 0.7, 0.2, pad) for p in ("D5", "F#5")],
    "ui/train_travel23/train_pullback": [(i * 0.18, 0, 0.14, 0.4, air) for i in range(7)],
    "ui/train_travel23/train_passby": [(i * 0.16, 150 + 20 * (i % 2), 0.09, 0.3, wood) for i in range(14)],
    "ui/daily_reward_unpack_sfx": [(0, 240, 0.08, 0.5, wood), *run(["G5", "C6", "E6", "G6"], 0.09, 0.5, 0.3, bell, 0.25)],
    # competitions
    "ui/royal_regata/regata_window_open": [(0, 0, 0.9, 0.3, air), *run(["G4", "C5", "G5", "E5"], 0.13, 0.5, 0.3, music_box, 0.2)],
    "ui/royal_regata/yacht_rowing": [note for at in (0, 0.5, 1) for note in ((at, 0, 0.3, 0.35, air), (at + 0.2, 380, 0.12, 0.25, drop))],
    "ui/nestling/landing2": [(0, 520, 0.1, 0.3, drop), *run(["G5", "C6"], 0.08, 0.4, 0.3, bell, 0.05)],
    "cutscene/flower_fest_fireworks_sfx": [note for at, f in ((0, 420), (0.35, 520), (0.6, 460))
                                           for note in ((at, f, 0.3, 0.25, rise), (at + 0.3, 0, 0.5, 0.5, crash), (at + 0.32, f * 4, 0.4, 0.12, bell))],
    # live events and seasons
    "ui/furniture_place": [(0, 150, 0.14, 0.7, wood), (0, 0, 0.16, 0.35, dust), *run(["E5", "B5"], 0.07, 0.4, 0.25, bell, 0.08)],
    "cutscene/big_decor_placing": [(0, 110, 0.2, 0.9, wood), (0, 0, 0.35, 0.6, crash), *run(["C5", "G5", "C6"], 0.09, 0.6, 0.28, bell, 0.15)],
    "cutscene/item_taking": [(0, 480, 0.1, 0.3, rise), (0.06, "A5", 0.2, 0.25, bell)],
    "cutscene/plant_leaves_sfx": [(at, 0, 0.16, 0.3, dust) for at in (0, 0.1, 0.24)] + [(0.3, "E5", 0.4, 0.2, bell)],
    "special_chips/soap/bubble2": [(0, 560, 0.1, 0.4, rise), (0.09, 1500, 0.04, 0.25, wood)],
    "special_chips/color_tray/damage": [(0, 340, 0.14, 0.45, drop), (0.02, 0, 0.2, 0.3, dust)],
    "ui/events_ui/items_lock_replace": [(0, 900, 0.06, 0.5, wood), (0.07, 620, 0.08, 0.5, wood), (0.12, "E6", 0.4, 0.25, bell)],
    "ui/mahjong/mahjong_level_start": [(i * 0.045, 420 + 50 * (i % 5), 0.07, 0.35, wood) for i in range(12)],
    "ui/mahjong/mahjong_level_win": run(["D5", "E5", "G5", "A5", "D6"], 0.1, 0.8, 0.35, music_box),
    "ui/mahjong/mahjong_tip_sfx": run(["A5", "D6"], 0.1, 0.4, 0.3, music_box),
    "ui/mahjong/mahjong_wrongmove_sfx": [(0, 210, 0.1, 0.5, wood), (0.1, 180, 0.12, 0.5, wood)],
}

# The music steps back for them.
SOLO = {"ui/level_win", "ui/unlock_new_room", "ui/mahjong/mahjong_level_win", "cutscene/drama_appear_sfx"}

# They go on for as long as the player is near.
AMBIENCE = {
    "ambient/birds": [note for start, pitches in ((0.4, "E7 G7 E7"), (2.1, "C7 C7 D7 G7"), (3.0, "A6 E7"), (5.6, "G7 E7 G7 E7 C7"), (8.2, "D7 F7"))
                      for note in run(pitches.split(), 0.13, 0.09, 0.14, rise, start)],
    "ambient/rain": [(0, 0, 6, 0.1, make_noise(3, 0)), *((0.3 + i * 0.71, 900 + 170 * (i % 3), 0.08, 0.12, drop) for i in range(8))],
    "location_ambient/idle/regata_ui_ambient": [*((i * 2.5, 0, 2.9, 0.16, air) for i in range(4)),
                                                *run("E7 D7 E7".split(), 0.16, 0.14, 0.08, drop, 1.4), *run("D7 E7".split(), 0.2, 0.14, 0.07, drop, 6.3)],
}


def write(path, data):
    path.parent.mkdir(parents=True, exist_ok=True)
    path.write_bytes(data)


for name, notes in SOUNDS.items():
    write(CONTENT / "sounds" / f"{name}.wav", wav(level(name, notes, RATE), RATE))
    layout = {"clip_link": {"clip": name}} | ({"solo_sound": {}} if name in SOLO else {})
    write(CONTENT / "layouts/sound" / f"{name}.json", (json.dumps(layout) + "\n").encode())
for name, notes in AMBIENCE.items():
    write(CONTENT / "sounds" / f"{name}.wav", packed_wav(level(name, notes, AMBIENCE_RATE), AMBIENCE_RATE))
    source = {"audio_source": {"clip": name, "volume": 1, "loop": True, "plays": False}}
    write(CONTENT / "layouts/sound" / f"{name}.json", (json.dumps(source) + "\n").encode())
