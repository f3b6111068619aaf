"""What a location is made of: rooms, and the things in them."""
from dataclasses import dataclass, field
from typing import Callable

# Sorting orders of what lies flat or hangs on a back wall; all that stands is sorted by its place, around 16000.
LAWN, ROAD, FLOOR, ON_FLOOR, RUG, WALL, ON_WALL = 13000, 13500, 14000, 14100, 14200, 14300, 14400


@dataclass
class Thing:
    """Its kind is one of docs/house.md, or "fixed". Decor is drawn with its style, 1 to 3, or 0 for what it replaces."""
    name: str
    kind: str
    at: tuple  # x and z
    draw: Callable
    order: int = None
    turned: bool = False
    art: str = None  # the name of a picture that several things share
    offset: int = 0  # to the order that its place gives
    height: float = 0  # of its middle, at which the camera looks
    life: tuple = None  # what moves on it once it is restored: an effect, and its place on the picture, right and up
    icon: Callable = None  # draws its task's picture, where its own would say little


@dataclass
class Room:
    name: str
    things: list
    middle: tuple
    laziness: str = "None"
    is_locked: bool = False
    hidden_until: str = None
    extra: dict = field(default_factory=dict)  # more children


@dataclass
class Place:
    name: str
    title: str
    scenery: list  # things that belong to no room
    rooms: list
    view: tuple  # how much the player may see: its middle, x and z, and its width and height
    record: dict  # more of its record
    points: dict = field(default_factory=dict)  # where cutscenes of events play
