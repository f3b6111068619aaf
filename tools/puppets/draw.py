#!/usr/bin/env python3
"""Draws the puppets into content/: their pictures, layouts, dresses, what they hold, and their clips."""
import cat
import clips
import people
from parts import PIXELS_PER_UNIT, dot, limb, line, moved, oval, picture, shape, write_json

PERSON_HEIGHT, CAT_HEIGHT = 1.9, 0.8  # units, in windows and portraits
IN_THE_WORLD = 0.68


def puppet(name, skeleton, drawings, scale, avatar_size=1, width=0.8, height=PERSON_HEIGHT):
    """Two layouts of one figure: flat, for windows and portraits, and standing in the world."""
    pictures = skeleton.draw(f"characters/{name}", drawings) | {f"held_{item}": f"characters/items/{item}" for item in people.FACES["held"]}
    root = {"scale": round(scale, 4), **skeleton.layout(pictures)}
    head = {"position": [0, round(height * IN_THE_WORLD * 0.9, 2), 0]}
    write_json(f"layouts/characters/{name}_avatar",
               {"children": {"figure": {"scale": avatar_size, "children": {"Root_M": root}}, "head": head, "body": {}}})
    neck = next(path for bone, path, _ in skeleton.walk("figure/") if bone.name == "neck")
    write_json(f"layouts/characters/{name}", {
        "layout": f"characters/{name}_avatar", "iso": {}, "iso_depth": {},
        "puppet": {"figure": "figure", "head": "head", "neck": neck, "size": IN_THE_WORLD},
        "children": {"figure": {"box_collider": {"size": [width, height], "offset": [0, height / 2]}}}})


def dress(name, skeleton, drawings):
    pictures = skeleton.draw(f"characters/dresses/{name}", drawings)
    return {bone: {"dress_part": {"bone": bone, "sprite": path}} for bone, path in pictures.items()}


def dress_icon(name, skeleton, outfit):
    whole = {**people.mapmaker(), **outfit}
    shapes = [s for bone, _, _ in skeleton.walk() if bone.shown and bone.name != "shadow" for s in whole.get(bone.name, [])]
    picture(f"characters/dresses/{name}/icon", (-130, -424, 130, 10), (0, -207), shapes)


def wardrobe(skeleton):
    sun_hat = dress("outdoor", skeleton, {"hat": people.sun_hat("#e5533f")})
    for name, outfit in people.outfits().items():
        write_json(f"layouts/characters/dresses/{name}", {"children": dress(name, skeleton, outfit)})
        dress_icon(name, skeleton, outfit)
        if name in ("travel", "overalls"):
            write_json(f"layouts/characters/dresses/{name}_outdoor", {"layout": f"characters/dresses/{name}", "children": sun_hat})


def kitten(skeleton):
    drawings = cat.cat(cat.GREY)
    puppet("kitten", skeleton, drawings, CAT_HEIGHT * PIXELS_PER_UNIT / cat.HEIGHT, avatar_size=2.1, width=0.7, height=CAT_HEIGHT)
    for mood, *face in (("happy", "eyes_happy", "mouth_smile"), ("calm", "eyes_open", "mouth_smile"), ("sad", "eyes_sad", "mouth_sad"),
                        ("thinking", "eyes_narrow", "mouth_sad")):
        parts = ("shadow", "tail", "seated", "ear_right", "ear_left", "face", *face)
        picture(f"characters/kitten_{mood}", (-210, -424, 190, 40), (0, -190), [s for part in parts for s in drawings[part]])


def props():
    """What only clips put into the left hand."""
    glass = "M-16 26 H16 C34 40 34 62 16 76 H-16 C-34 62 -34 40 -16 26 Z"
    picture("characters/items/lantern", (-34, -12, 34, 92), (0, 0), [
        oval(0, 51, 34, 36, "#ffd87a", opacity=0.35), line("M0 2 V22", "#6b4a2c", 4), shape(glass, "#f2922c"), line("M-7 28 Q-15 51 -7 74 M7 28 Q15 51 7 74", "#ffd76a", 4),
        oval(0, 52, 9, 14, "#fff2a8"), limb("M-13 25 h26 M-13 77 h26", "#a5482f", 6, 3)])
    picture("characters/items/cup", (-22, -46, 40, 12), (0, 0), [
        line("M2 -30 q-6 -6 0 -12 M12 -30 q-6 -6 0 -12", people.WHITE, 3.5), line("M20 -16 q14 -2 12 8 t-14 6", "#3a7f7a", 9), line("M20 -16 q14 -2 12 8 t-14 6", "#5fbdb4", 4),
        shape("M-14 -26 H24 L20 2 Q5 10 -10 2 Z", "#5fbdb4"), oval(5, -25, 18, 5, "#a5632f", 3)])


def hand_items():
    """Each is drawn around the hand that holds it."""
    paper, honey, chick = "#fff4dc", "#f5a623", "#ffdf4f"
    items = {
        "letter": ((-14, -50, 70, 14), [shape("M-6 -42 h68 v46 h-68 Z", paper), line("M-5 -41 l33 25 l33 -25", "#b08a5a", 3),
                                        dot(28, -17, 7, "#d9453a", 2)]),
        "map": ((-14, -62, 96, 22), [shape("M-6 -48 l31 -6 l31 6 l31 -6 v62 l-31 6 l-31 -6 l-31 6 Z", paper),
                                     shape("M6 -30 q16 -16 30 -4 q18 4 8 20 q-24 14 -38 -16 Z", "#9fd07a", 2),
                                     line("M25 -53 v60 M56 -47 v60", "#d8c39a", 2), line("M64 -30 l12 12 m0 -12 l-12 12", "#d9453a", 4)]),
        "broom": ((-36, -76, 76, 132), [moved([limb("M0 -66 V74", people.LEATHER, 7, 3), shape("M-10 70 h20 l16 48 q-26 8 -52 0 Z", people.STRAW),
                                               line("M-6 88 l-5 28 M6 88 l5 28", "#c9a04a", 3), limb("M-11 78 h22", "#d9453a", 5, 2)], degrees=-16)]),
        "honey": ((-30, -62, 34, 8), [shape("M-14 -42 h32 q12 6 10 26 q0 18 -14 18 h-24 q-14 0 -14 -18 q-2 -20 10 -26 Z", honey),
                                      shape("M-16 -54 h36 l5 16 q-23 -6 -46 0 Z", "#e5533f", 3), oval(2, -17, 13, 10, paper, 2)]),
        "little_yellow_bird": ((-34, -66, 40, 0), [
            line("M-4 -16 v9 M6 -16 v9", "#e08a1e", 3), shape("M-14 -30 l-14 -10 l4 18 Z", chick, 3), oval(0, -33, 21, 20, chick, 3.5),
            shape("M19 -40 l13 5 l-13 5 Z", "#ff8a3a", 2), dot(10, -40, 3.2, people.INK), line("M-12 -32 q6 12 15 3 M0 -53 q-2 -7 4 -8", "#d9a520", 3)])}
    for name, (box, shapes) in items.items():
        sprite = picture(f"characters/items/{name}", box, (0, 0), shapes)
        write_json(f"layouts/characters/items/{name}", {"children": {"picture": {"sprite": {"sprite": sprite}}}})
    hop = {"offset": [[0, [0, 0]], [0.15, [0, 0.16], "quad_out"], [0.3, [0, 0], "quad_in"]],
           "rotation": [[0.5, 0], [0.8, 14, "sine_in_out"], [1.3, 0, "sine_in_out"]]}
    for mood in ("lose", "win", "happyend", "startlevel"):
        write_json(f"animations/birds/little_yellow_bird_avatar@bird_{mood}", {"length": 1.6, "loop": True, "tracks": {"picture": hop}})


def animate(by_path, at_rest, skeleton, faces):
    for path, written in by_path.items():
        write_json(f"animations/{path}", clips.tracks(written, by_path.values(), at_rest, skeleton, faces))


def main():
    person_scale = PERSON_HEIGHT * PIXELS_PER_UNIT / people.HEIGHT
    hers = people.skeleton(people.HER_SHOULDERS)
    puppet("rire", hers, people.mapmaker(), person_scale)
    wardrobe(hers)
    his = people.skeleton(people.HIS_SHOULDERS)
    puppet("veraz", his, people.beekeeper(), person_scale)
    for name, color, band in (("leprechaun", "#3f9a4a", "#2b6b3a"), ("fireworks", "#6a4fa8", "#e5533f")):
        outfit = {"hat": people.top_hat(color, band), "torso": people.beekeeper(color)["torso"]}
        write_json(f"layouts/characters/dresses/{name}", {"children": dress(name, his, outfit)})
    puppet("cat", cat.skeleton(), cat.cat(), CAT_HEIGHT * PIXELS_PER_UNIT / cat.HEIGHT, avatar_size=2.1, width=0.7, height=CAT_HEIGHT)
    kitten(cat.skeleton())
    hand_items()
    props()
    in_scenes = {f"people/{name}": it for name, it in clips.person_clips().items()}
    animate({**in_scenes, **clips.window_clips()}, clips.PERSON_AT_REST, hers, people.FACES)
    cats = clips.cat_clips()
    foundling = {"baby/baby@baby_happy": clips.looped(cats["joy"]), "baby/baby@baby_crying": clips.looped(cats["sad"])}
    animate({**{f"cat/{name}": it for name, it in cats.items()}, **foundling}, clips.CAT_AT_REST, cat.skeleton(), cat.FACES)


if __name__ == "__main__":
    main()
