#!/usr/bin/env python3
"""Draws the places of the events into content/art/: backdrops, and what stands or moves before them. With names, only these."""
import pathlib
import sys

sys.dont_write_bytecode = True
TOOLS = pathlib.Path(__file__).resolve().parents[1]
sys.path += [str(TOOLS / "house"), str(TOOLS / "puppets")]
import banners
import boxes
import corners
import country
import glasshouse
import panels
import places
import rooms
import water
from stage import CONTENT

PICTURES = {**banners.PICTURES, **boxes.PICTURES, **country.PICTURES, **corners.PICTURES, **glasshouse.PICTURES, **panels.PICTURES, **places.PICTURES, **rooms.PICTURES, **water.PICTURES}


def main(names):
    for name, draw in PICTURES.items():
        if not names or any(part in name for part in names):
            file = CONTENT / f"art/{name}.svg"
            file.parent.mkdir(parents=True, exist_ok=True)
            file.write_text(draw().svg())
    if not names or any(part in "event/glass/places" for part in names):
        (CONTENT / "layouts/event/greenhouse.json").write_text(glasshouse.layout())


if __name__ == "__main__":
    main(sys.argv[1:])
