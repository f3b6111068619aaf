"""What the puppets hold, hug, sit on or lie in, each drawn around the joint of the bone that has it."""
import cat as cats
import people
from clips import CAT_AT_REST
from parts import darker, dot, limb, line, moved, oval, shape

PAPER, INK_ON_PAPER, CARDBOARD, LID, RIBBON, BLUE = "#fff4dc", "#b08a5a", "#dba868", "#efc890", "#e5533f", "#5b8fcf"


def in_a_hand():
    honey, chick, gold = "#f5a623", "#ffdf4f", "#f2c14e"
    glass = "M-16 26 H16 C34 40 34 62 16 76 H-16 C-34 62 -34 40 -16 26 Z"
    return {
        "letter": ((-14, -50, 70, 14), [shape("M-6 -42 h68 v46 h-68 Z", PAPER), line("M-5 -41 l33 25 l33 -25", INK_ON_PAPER, 3),
                                        dot(28, -17, 7, "#d9453a", 2)]),
        "map": ((-14, -62, 96, 22), [shape("M-6 -48 l31 -6 l31 6 l31 -6 v62 l-31 6 l-31 -6 l-31 6 Z", PAPER),
                                     shape("M6 -30 q16 -16 30 -4 q18 4 8 20 q-24 14 -38 -16 Z", "#9fd07a", 2),
                                     line("M25 -53 v60 M56 -47 v60", "#d8c39a", 2), line("M64 -30 l12 12 m0 -12 l-12 12", "#d9453a", 4)]),
        "broom": ((-36, -76, 76, 132), [moved([limb("M0 -66 V74", people.LEATHER, 7, 3), shape("M-10 70 h20 l16 48 q-26 8 -52 0 Z", people.STRAW),
                                               line("M-6 88 l-5 28 M6 88 l5 28", "#c9a04a", 3), limb("M-11 78 h22", "#d9453a", 5, 2)], degrees=-16)]),
        "honey": ((-30, -62, 34, 8), [shape("M-14 -42 h32 q12 6 10 26 q0 18 -14 18 h-24 q-14 0 -14 -18 q-2 -20 10 -26 Z", honey),
                                      shape("M-16 -54 h36 l5 16 q-23 -6 -46 0 Z", RIBBON, 3), oval(2, -17, 13, 10, PAPER, 2)]),
        "little_yellow_bird": ((-34, -66, 40, 0), [
            line("M-4 -16 v9 M6 -16 v9", "#e08a1e", 3), shape("M-14 -30 l-14 -10 l4 18 Z", chick, 3), oval(0, -33, 21, 20, chick, 3.5),
            shape("M19 -40 l13 5 l-13 5 Z", "#ff8a3a", 2), dot(10, -40, 3.2, people.INK), line("M-12 -32 q6 12 15 3 M0 -53 q-2 -7 4 -8", "#d9a520", 3)]),
        "lantern": ((-34, -12, 34, 92), [
            oval(0, 51, 34, 36, "#ffd87a", opacity=0.35), line("M0 2 V22", "#6b4a2c", 4), shape(glass, "#f2922c"),
            line("M-7 28 Q-15 51 -7 74 M7 28 Q15 51 7 74", "#ffd76a", 4), oval(0, 52, 9, 14, "#fff2a8"), limb("M-13 25 h26 M-13 77 h26", "#a5482f", 6, 3)]),
        "cup": ((-22, -46, 40, 12), [
            line("M2 -30 q-6 -6 0 -12 M12 -30 q-6 -6 0 -12", people.WHITE, 3.5), line("M20 -16 q14 -2 12 8 t-14 6", "#3a7f7a", 9),
            line("M20 -16 q14 -2 12 8 t-14 6", "#5fbdb4", 4), shape("M-14 -26 H24 L20 2 Q5 10 -10 2 Z", "#5fbdb4"), oval(5, -25, 18, 5, "#a5632f", 3)]),
        "watch": ((-28, -6, 28, 72), [line("M0 0 q-9 7 0 15", darker(gold, 0.7), 4), dot(0, 19, 5, gold, 2.5), dot(0, 43, 21, gold, 3.5), dot(0, 43, 15, "#fff8e6"),
                                      line("M0 43 V33 M0 43 L7 47", people.INK, 3)]),
        "gift": ((-40, -84, 48, 10), [
            shape("M-28 -48 H36 V2 Q4 8 -28 2 Z", BLUE), shape("M-34 -58 H42 V-42 H-34 Z", "#7db0ea"), shape("M-4 -58 H12 V5 H-4 Z", people.BRASS, 3),
            shape("M4 -58 Q-20 -82 -23 -64 Q-17 -54 4 -58 Z", people.BRASS, 3), shape("M4 -58 Q28 -82 31 -64 Q25 -54 4 -58 Z", people.BRASS, 3)]),
        "handkerchief": ((-28, -12, 44, 56), [shape("M2 -8 Q-8 16 -22 32 Q-14 42 -6 34 Q0 50 11 40 Q21 50 28 36 Q36 38 40 28 Q20 14 10 -8 Q6 -2 2 -8 Z", people.WHITE),
                                              line("M4 4 Q0 18 -6 27 M8 4 Q12 20 21 30", "#e0d2bd", 3), line("M-15 31 Q-10 36 -5 28 M12 34 Q20 40 26 30", "#f2a9a0", 3)]),
    }


def in_both_arms():
    """The far hand would be hidden, so its fingers are drawn here."""
    def fingers(x, y):
        return oval(x, y, 9, 12, people.HER_SKIN, 3.5)
    napping = cats.skeleton().posed(cats.cat() | {"shadow": []}, {**CAT_AT_REST, "eyes": "happy", "tail": -10}, cats.FACES)
    return {
        "parcel": ((-64, -100, 80, 24), [
            shape("M-48 -60 H56 V14 Q4 20 -48 14 Z", CARDBOARD), shape("M-54 -74 H62 V-54 H-54 Z", LID), shape("M-6 -74 H14 V17 H-6 Z", RIBBON, 3),
            shape("M4 -74 Q-28 -98 -30 -80 Q-22 -68 4 -74 Z", RIBBON, 3), shape("M4 -74 Q36 -98 38 -80 Q30 -68 4 -74 Z", RIBBON, 3), fingers(58, -14)]),
        "chart": ((-66, -88, 86, 10), [
            shape("M-56 -70 l33 -7 l33 7 l33 -7 l33 7 v66 l-33 -7 l-33 7 l-33 -7 l-33 7 Z", PAPER), shape("M-42 -50 q14 -18 32 -6 q20 2 12 22 q-10 16 -26 8 q-24 -2 -18 -24 Z", "#9fd07a", 2),
            line("M-23 -75 v64 M10 -68 v64 M43 -75 v64", "#d8c39a", 2.5), line("M6 -28 q16 14 26 0 t20 -10", "#5b9fd0", 3), line("M54 -46 l12 12 m0 -12 l-12 12", "#d9453a", 4.5), fingers(74, -30)]),
        "cat": ((-80, -126, 90, 50), [moved([napping], 2, 32, 0, 0.33), fingers(40, 2)]),
    }


def below_somebody():
    label = [shape("M68 -80 h56 v38 h-56 Z", PAPER, 5), line("M80 -66 h32 M80 -54 h20", INK_ON_PAPER, 5)]
    flap = "M{0} -116 L{1} -90 L{2} -64 L{3} -84 Z"
    cream = cats.GINGER.cream
    paws = [part for x in (-66, 74) for part in (oval(x, -116, 30, 22, cream, 8), line(f"M{x - 8} -112 v10 M{x + 6} -112 v10", darker(cream, 0.7), 5))]
    return {
        "suitcase": ((-68, -94, 68, 8), [
            line("M-14 -70 v-12 h28 v12", darker(people.LEATHER), 11), line("M-14 -70 v-12 h28 v12", people.LEATHER, 5),
            shape("M-52 -70 H52 Q60 -70 60 -62 V0 H-60 V-62 Q-60 -70 -52 -70 Z", "#c97a3d"), shape("M-38 -70 h14 V0 h-14 Z M24 -70 h14 V0 h-14 Z", people.LEATHER, 3),
            dot(-2, -42, 10, "#9fd6cf", 2.5), shape("M-10 -24 l20 -4 l3 14 l-20 4 Z", "#ffd87a", 2)]),
        "bed": ((-180, -160, 180, 12), [shape("M-156 -118 H156 V0 Q0 10 -156 0 Z", CARDBOARD, 8), shape("M-172 -152 H172 V-112 H-172 Z", LID, 8),
                                        shape("M-26 -152 H26 V2 H-26 Z", RIBBON, 6), *label]),
        "box_inside": ((-158, -168, 158, -104), [shape("M-150 -112 L-120 -160 H120 L150 -112 Z", "#8a5a2c", 8)]),
        "box": ((-224, -148, 224, 14), [
            shape("M-150 -116 H150 L140 0 Q0 10 -140 0 Z", CARDBOARD, 8), shape(flap.format(-150, -216, -204, -146), LID, 8), shape(flap.format(150, 216, 204, 146), LID, 8),
            shape("M-22 -112 H22 V4 H-22 Z", LID, 0), *label, *paws]),
        "envelope": ((-68, -12, 68, 88), [moved([shape("M-56 -34 h112 v68 h-112 Z", PAPER, 7), line("M-54 -32 L0 8 L54 -32", INK_ON_PAPER, 6), dot(0, 8, 13, "#d9453a", 5)], 0, 38, 7)]),
    }
