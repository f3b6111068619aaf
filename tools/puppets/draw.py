#!/usr/bin/env python3
"""Draws the puppets into content/: their pictures, layouts, dresses, what they hold, and their clips."""
import cat
import clips
import items
import people
from parts import PIXELS_PER_UNIT, picture, write_json

PERSON_HEIGHT, CAT_HEIGHT = 1.9, 0.8  # units, in windows and portraits
IN_THE_WORLD = 0.68


def puppet(name, skeleton, drawings, scale, avatar_size=1, width=0.8, height=PERSON_HEIGHT):
    """Two layouts of one figure: flat, for windows and portraits, and standing in the world."""
    pictures = skeleton.draw(f"characters/{name}", drawings)
    pictures["lids"] = pictures["eyes_shut"]
    root = {"scale": round(scale, 4), **skeleton.layout(pictures)}
    head = {"position": [0, round(height * IN_THE_WORLD * 0.9, 2), 0]}
    paths = {bone.name: path for bone, path, _ in skeleton.walk("figure/")}
    write_json(f"layouts/characters/{name}_avatar",
               {"breath": {"chest": paths.get("chest", paths["hips"]), "eyes": paths["gaze"], "lids": paths["lids"]},
                "children": {"figure": {"scale": avatar_size, "children": {"Root_M": root}}, "head": head, "body": {}}})
    write_json(f"layouts/characters/{name}", {
        "layout": f"characters/{name}_avatar", "iso": {}, "iso_depth": {}, "breath": {"chest": None},
        "puppet": {"figure": "figure", "head": "head", "neck": paths["neck"], "size": IN_THE_WORLD},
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


def things():
    """What cutscenes may put into a hand has a layout, too."""
    for name, (box, shapes) in {**items.in_a_hand(), **items.in_both_arms(), **items.below_somebody()}.items():
        picture(f"characters/items/{name}", box, (0, 0), shapes)
    for name in ("letter", "map", "broom", "honey", "little_yellow_bird"):
        write_json(f"layouts/characters/items/{name}", {"children": {"picture": {"sprite": {"sprite": f"characters/items/{name}"}}}})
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
    puppet("cat", cat.skeleton(), cat.cat(), CAT_HEIGHT * PIXELS_PER_UNIT / cat.HEIGHT, avatar_size=1.75, width=0.7, height=CAT_HEIGHT)
    kitten(cat.skeleton())
    things()
    in_scenes = {f"people/{name}": it for name, it in clips.person_clips().items()}
    animate({**in_scenes, **clips.window_clips()}, clips.PERSON_AT_REST, hers, people.FACES)
    cats = clips.cat_clips()
    foundling = {"baby/baby@baby_happy": clips.looped(cats["joy"]), "baby/baby@baby_crying": clips.looped(cats["sad"])}
    animate({**{f"cat/{name}": it for name, it in cats.items()}, **foundling}, clips.CAT_AT_REST, cat.skeleton(), cat.FACES)


if __name__ == "__main__":
    main()
