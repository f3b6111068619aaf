"""The puppets' clips, as poses at times.

A pose turns bones by degrees (forwards is positive), moves them by pixels ((x, up) pairs), shows or hides them, and
chooses a face. What it doesn't name is as in the clip's own pose, or else at rest. Every clip leads all that any
does, so nothing is left over from the clip before. A clip's first frame is its portrait.
"""
from parts import PIXELS_PER_UNIT

PERSON_AT_REST = dict(hips=(0, 0), chest=0, skull=0, skirt=0, leg_left=0, leg_right=0, arm_left=10, forearm_left=8,
                      arm_right=-10, forearm_right=10, eyes="open", brows="calm", mouth="smile", held="nothing", hugged="nothing", seat=False)
CAT_AT_REST = dict(hips=(0, 0), nape=(0, 0), skull=0, tail=0, ear_left=0, ear_right=0, seated=True, on_feet=False, upright=False,
                   paw_left=0, paw_right=0, brought=False, bed=False, box=False, box_inside=False, leg_hind_left=0,
                   leg_hind_right=0, leg_fore_left=0, leg_fore_right=0, eyes="open", mouth="smile")


def clip(length, pose, *changes, loop=False, **faces):
    """Changes are poses spread evenly between the start and the end, which are the clip's own pose."""
    poses = [pose, *({**pose, **change} for change in changes), pose]
    return dict(length=length, loop=loop, poses=poses, faces=faces)


def chatter(length, *mouths):
    return [(round(i * 0.16, 2), mouths[i % len(mouths)]) for i in range(int(length / 0.16))]


def looped(once):
    return {**once, "loop": True}


def arms(right, right_elbow, left, left_elbow):
    return dict(arm_right=right, forearm_right=right_elbow, arm_left=left, forearm_left=left_elbow)


def person_clips():
    def stride(side):
        return dict(leg_right=25 * side + 6, leg_left=-25 * side - 6, skirt=3 * side, chest=-3, hips=(0, -7), skull=1,
                    **arms(-26 * side, 22, 26 * side, 22))
    passing = dict(leg_right=6, leg_left=-6, skirt=0, hips=(0, 4), skull=-1, **arms(0, 16, 0, 16))
    hop = dict(hips=(0, 26), leg_right=-14, leg_left=12, skull=-3, **arms(-122, -22, 124, 20))
    akimbo = arms(-48, 88, 48, -88)
    return {
        "idle": clip(3.6, {}, dict(hips=(0, -2), skull=2, chest=-1, **arms(-7, 14, 7, 12)), loop=True),
        "walk": clip(0.56, stride(1), passing, stride(-1), passing, loop=True),
        "talk": clip(1.92, dict(skull=2, **arms(-12, 16, 34, 62)), dict(skull=-3, forearm_left=38, chest=-2),
                     dict(skull=3, brows="up", **arms(-24, -26, 40, 72)), dict(skull=-1, forearm_left=44), loop=True,
                     mouth=chatter(1.92, "talk", "smile", "round", "talk", "smile", "talk")),
        "joy": clip(1.2, dict(eyes="happy", brows="up", mouth="laugh", skull=4, **arms(-84, -58, 84, 56)),
                    hop, dict(hips=(0, -4)), hop),
        "laugh": clip(1.5, dict(eyes="happy", brows="up", mouth="laugh", skull=9, chest=4, **arms(-8, 122, 48, -88)),
                      *[dict(hips=(0, -4), skull=4, chest=1), {}] * 3, dict(hips=(0, -4), skull=4)),
        "sad": clip(2.4, dict(brows="sad", mouth="sad", skull=-8, chest=-3, **arms(-4, 128, 6, 4)),
                    dict(skull=-13, chest=-6, hips=(0, -4)), eyes=[(0, "open"), (0.9, "shut"), (1.6, "open")]),
        "think": clip(2.4, dict(brows="up", mouth="flat", skull=7, **arms(34, 112, 48, -88)),
                      dict(forearm_right=122, skull=9), dict(skull=4), dict(forearm_right=122, skull=8)),
        "surprise": clip(1.2, dict(eyes="wide", brows="up", mouth="round", chest=4, skull=3, **arms(-46, -100, 50, 96)),
                         dict(hips=(-4, 18), leg_left=16, chest=8), dict(hips=(-4, -2)), {}),
        "angry": clip(1.4, dict(eyes="narrow", brows="angry", mouth="sad", chest=-4, skull=-2, **akimbo),
                      dict(leg_left=24, hips=(0, 3)), dict(hips=(0, -3)), dict(leg_left=24, hips=(0, 3))),
        "wave": clip(1.5, dict(mouth="laugh", brows="up", skull=6, chest=2, **arms(-12, 12, 96, 56)),
                     *[dict(forearm_left=10), {}] * 2, dict(forearm_left=10)),
        "point": clip(1.5, dict(mouth="talk", brows="up", chest=-4, **arms(-48, 88, 92, 6)), dict(chest=-7, arm_left=102, skull=3)),
        "work": clip(0.8, dict(mouth="flat", chest=-9, skull=-3, leg_left=12, leg_right=-10, **arms(20, 42, 22, 40)),
                     dict(chest=-16, hips=(5, -4), **arms(52, 30, 54, 24)), loop=True),
        "read": clip(3, dict(eyes="narrow", skull=-9, **arms(24, 66, 14, 70)), dict(skull=-6), dict(skull=-12, brows="up"), loop=True),
        "shrug": clip(1.4, dict(brows="up", mouth="flat", skull=8, **arms(-26, -74, 26, 74)),
                      dict(hips=(0, 4), skull=12, **arms(-38, -80, 38, 80))),
        "pose": clip(1.6, dict(eyes="happy", skull=8, chest=3, **arms(-48, 88, 58, 50)),
                     dict(skirt=-7, hips=(-4, 0), leg_left=14, skull=-4, chest=-2), dict(skirt=7, hips=(4, 0), leg_left=-8)),
    }


def window_clips():
    """Windows ask for their own names. A clip that no other follows goes on by itself."""
    base = person_clips()
    glad = clip(2, dict(mouth="laugh", brows="up", skull=4, **arms(-48, 88, 96, 50)),
                dict(hips=(0, -4), skull=-3, forearm_left=20), {}, dict(hips=(0, -4), skull=-3, forearm_left=20))
    with_bird = clip(2.4, dict(brows="sad", mouth="sad", skull=-7, **arms(-8, 14, 58, 46)), dict(skull=-11, hips=(0, -3)))
    bird_home = clip(2.4, dict(eyes="happy", brows="up", mouth="laugh", skull=4, **arms(-8, 14, 58, 46)), dict(skull=-2, hips=(0, 6)), eyes=[(0, "happy")])
    cheer = clip(1.2, dict(eyes="happy", brows="up", mouth="laugh", skull=4, **arms(-104, -40, 104, 38)), dict(hips=(0, 22), leg_right=-12, leg_left=12, skull=-3),
                 dict(hips=(0, -4)), dict(hips=(0, 22), leg_right=-10, leg_left=14))
    apart = dict(skull=0, **arms(4, 92, 34, -80))
    clap = clip(1.6, dict(eyes="happy", brows="up", mouth="laugh", skull=5, **arms(26, 74, 6, -88)), apart, {}, apart, {}, apart, {}, apart)
    present = clip(2.4, dict(mouth="laugh", brows="up", skull=6, chest=3, **arms(-48, 88, 68, 36)), dict(skull=2, chest=-2, arm_left=84, forearm_left=24), {},
                   dict(skull=3, arm_left=78))
    proud = clip(2, dict(eyes="happy", brows="up", mouth="laugh", skull=6, chest=4, **arms(-48, 88, 48, -88)), dict(hips=(0, -4), skull=0, chest=1), {}, dict(hips=(0, -4), skull=2),
                 eyes=[(0, "happy"), (0.9, "open"), (1.7, "happy")])
    news = clip(2.4, dict(held="letter", mouth="talk", brows="up", skull=5, **arms(-48, 88, 58, 60)), dict(forearm_left=74, skull=1), dict(mouth="laugh"), dict(forearm_left=72, skull=3))
    waiting = clip(2.8, dict(held="lantern", mouth="laugh", brows="up", skull=4, **arms(-10, 14, 70, 46)), dict(arm_left=76, skull=7, hips=(0, -3)), dict(arm_left=66), dict(arm_left=74, skull=2))
    sits = dict(seat=True, hips=(6, -40), leg_left=62, leg_right=54, skirt=16)
    break_time = clip(3.6, dict(**sits, held="cup", eyes="narrow", brows="sad", mouth="flat", skull=-5, chest=-3, **arms(20, 30, 38, 84)), dict(skull=-9, chest=-5, forearm_left=88),
                      dict(mouth="round", skull=6, chest=2), dict(mouth="smile", eyes="shut", skull=-2), eyes=[(0, "narrow"), (0.9, "shut"), (2.9, "narrow")])
    worry = clip(2.4, dict(brows="sad", mouth="flat", skull=-4, **arms(34, 118, 40, 100)), dict(skull=-9, hips=(0, -3)), dict(skull=-2, forearm_left=106))
    delighted = dict(eyes="happy", brows="up", mouth="laugh")
    parcel = clip(2.4, dict(hugged="parcel", **delighted, skull=6, chest=4, **arms(10, 46, 10, -18)), dict(hips=(0, -4), skull=0, chest=2), {}, dict(hips=(0, -4), skull=3))
    cuddle = clip(2.8, dict(hugged="cat", eyes="happy", skull=12, chest=3, **arms(2, 44, 6, -24)), dict(skull=6, chest=-2))
    wonder = clip(2.2, dict(brows="up", mouth="round", skull=8, chest=3, **arms(-20, 150, 50, 100)), dict(skull=2, mouth="laugh"))
    gift = clip(2.4, dict(held="gift", mouth="laugh", brows="up", skull=6, chest=2, **arms(-48, 88, 80, 20)), dict(skull=0, arm_left=88), {}, dict(skull=3, arm_left=86))
    rush = dict(held="watch", eyes="wide", brows="up", mouth="round", chest=-10, skull=4)
    late = clip(0.6, dict(**rush, hips=(0, 8), leg_right=44, leg_left=-40, **arms(-60, 70, 66, 66)), dict(hips=(0, -2), leg_right=0, leg_left=0, **arms(-40, 70, 63, 66)),
                dict(leg_right=-40, leg_left=44, **arms(-20, 70, 60, 66)), dict(hips=(0, -2), leg_right=0, leg_left=0, **arms(-40, 70, 63, 66)))
    farewell = clip(1.6, dict(held="handkerchief", brows="up", skull=7, chest=2, **arms(-10, 12, 106, 30)), dict(forearm_left=-4, skull=4))
    plan = clip(3.2, dict(hugged="chart", skull=-4, **arms(-14, 44, -17, 94)), dict(skull=-8, mouth="flat"), dict(brows="up", skull=3), dict(skull=-7))
    stay = clip(3, dict(**sits, skull=-4, chest=2, **arms(20, 30, 30, 20)), dict(skull=4, leg_left=70, leg_right=50))
    determined = clip(1.6, dict(brows="angry", mouth="laugh", skull=-2, chest=-2, **arms(-48, 88, 92, 54)), dict(arm_left=100, forearm_left=42, hips=(0, 4)))
    hers = {"win": base["joy"], "think": base["think"], "lose": base["sad"]}
    lasting = {"joy": cheer, "happy": clap, "pleased": present, "win_reward_idle": proud, "think_idle": base["think"], "lose_idle": base["sad"], "sad01": worry, "sly": break_time,
               "bird_lose": with_bird, "bird_win": bird_home, "bird_happyend": bird_home, "bird_startlevel": bird_home, "flirty": waiting, "event_window": news,
               "parcel": parcel, "cuddle": cuddle, "wonder": wonder, "gift": gift, "late": late, "farewell": farewell, "plan": plan, "stay": stay, "determined": determined}
    hers.update({name: looped(once) for name, once in lasting.items()})
    his = {"veraz_happy_pose": cheer, "asking": looped(base["shrug"]), "disturbed": looped(base["sad"]), "glad": glad, "dreamy": looped(base["think"]), "sad": looped(base["sad"])}
    return {**{f"rire_avatars/rire_avatar@{name}": it for name, it in hers.items()},
            **{f"veraz_mid_avatars/veraz_avatar@{name}": it for name, it in his.items()}, **helper_clips(base, looped(glad))}


def helper_clips(base, at_rest):
    """Who watches a jigsaw is glad of a part and sad about a lost one."""
    moods = {"happy": base["joy"], "happy_idle": at_rest, "sad": base["sad"], "sad_idle": looped(base["sad"])}
    result = {"slagger/slagger@slagger_stay_idle_simple": at_rest, "james_avatars/james_avatar@neutral": at_rest,
              "dedudov_avatars/dedudov_avatar@dreamy_speaking_2": looped(base["talk"])}
    for mood, it in moods.items():
        feeling, _, idle = mood.partition("_")
        end = idle and "_" + idle
        result.update({f"hill/hill@hill_{feeling}_window{end}": it, f"slagger/slagger@slagger_{feeling}_window{end}": it,
                       f"james_avatars/james_avatar@james_window_{mood}": it, f"joe/joe@joe_window_{mood}": it})
    return result


def cat_clips():
    on_feet = dict(seated=False, on_feet=True, nape=(74, 0), tail=(-24, 92))

    def stride(side):
        return dict(**on_feet, hips=(0, -6), skull=2 * side, leg_fore_right=26 * side, leg_hind_left=26 * side,
                    leg_fore_left=-26 * side, leg_hind_right=-26 * side)
    passing = dict(hips=(0, 6), skull=0, leg_fore_right=0, leg_hind_left=0, leg_fore_left=0, leg_hind_right=0)
    curled = dict(seated=False, on_feet=True, hips=(0, -50), nape=(66, -66), tail=(-30, 40), skull=-10, eyes="shut",
                  leg_fore_right=84, leg_fore_left=84, leg_hind_right=84, leg_hind_left=84)
    upright, glad = dict(seated=False, upright=True), dict(eyes="happy", mouth="talk")
    in_box = dict(box=True, box_inside=True, hips=(0, 20), tail=(90, -40))
    gallop = dict(seated=False, on_feet=True, nape=(80, 0), tail=(-24, 92), eyes="wide", brought=True, ear_left=-20, ear_right=20, skull=-4)
    return {
        "idle": clip(4, {}, dict(tail=-12, skull=3), dict(tail=6, nape=(0, -4)), dict(tail=-12, skull=-2, ear_left=-12), loop=True),
        "walk": clip(0.44, stride(1), passing, stride(-1), passing, loop=True),
        "talk": clip(1.28, dict(skull=4), dict(skull=-3, tail=-12), loop=True, mouth=chatter(1.28, "talk", "talk", "round", "smile")),
        "joy": clip(1.2, dict(eyes="happy", mouth="talk", skull=8), dict(hips=(0, 46), tail=-18, skull=-4), dict(nape=(0, -8)),
                    dict(hips=(0, 46), tail=-18)),
        "sad": clip(2, dict(eyes="sad", mouth="sad", skull=-6, nape=(0, -10), tail=28, ear_left=-26, ear_right=26),
                    dict(skull=-10, nape=(0, -18), tail=36)),
        "think": clip(2, dict(eyes="narrow", skull=12, ear_left=-14), dict(skull=16, tail=-14), dict(tail=8)),
        "surprise": clip(1, dict(eyes="wide", mouth="round", nape=(0, 8), tail=-16, ear_left=8, ear_right=-8), dict(hips=(-10, 60)), {}),
        "angry": clip(1.2, dict(eyes="narrow", mouth="sad", nape=(6, -12), skull=-4, ear_left=-34, ear_right=34),
                      dict(tail=26), dict(tail=-14), dict(tail=26)),
        "sleep": clip(3.2, curled, dict(nape=(66, -60), skull=-8, ear_right=8), loop=True),
        "cheer": clip(1.2, dict(**upright, **glad, skull=6, paw_left=150, paw_right=-150), dict(hips=(0, 30), skull=-4, paw_left=130, paw_right=-130), loop=True),
        "wave": clip(1.4, dict(**upright, **glad, skull=8, paw_left=140, paw_right=20), dict(paw_left=112), loop=True),
        "point": clip(1.8, dict(**upright, mouth="talk", skull=4, paw_left=96, paw_right=24), dict(paw_left=104), loop=True),
        "nap": clip(3.6, dict(**{**curled, "hips": (4, 102), "tail": (0, 36)}, bed=True), dict(nape=(66, -60), skull=-8, ear_right=8), loop=True),
        "in_box": clip(2.4, dict(**in_box, skull=6), dict(nape=(0, 14), skull=0), loop=True),
        "in_box_glad": clip(2.4, dict(**in_box, **glad, skull=6), dict(nape=(0, 14), skull=0), loop=True),
        "letter": clip(2.4, dict(brought=True, skull=6), dict(skull=0, tail=-10), loop=True),
        "late": clip(0.44, dict(**gallop, leg_fore_right=52, leg_fore_left=40, leg_hind_right=-52, leg_hind_left=-40, hips=(24, 14)),
                     dict(leg_fore_right=-36, leg_fore_left=-48, leg_hind_right=40, leg_hind_left=52, hips=(24, 0)), loop=True),
    }


def keys(times, values, easing):
    """One value for what never changes; otherwise the keys that matter."""
    if all(value == values[0] for value in values):
        return values[0]
    kept = [i for i, value in enumerate(values) if i == 0 or any(other != value for other in values[i - 1:i + 2])]
    return [[round(times[i], 3), values[i], easing][:3 if i else 2] for i in kept]


def upright_grips(pose):
    """What is held stays upright, however the arm turns."""
    return {f"grip_{side}": -(pose["chest"] + pose[f"arm_{side}"] + pose[f"forearm_{side}"])
            for side in ("left", "right") if f"arm_{side}" in pose}


def tracks(written, all_clips, at_rest, skeleton, faces):
    paths = {bone.name: path for bone, path, _ in skeleton.walk("figure/")}
    poses = [{**at_rest, **pose} for pose in written["poses"]]
    poses = [{**pose, **upright_grips(pose)} for pose in poses]
    times = [written["length"] * i / (len(poses) - 1) for i in range(len(poses))]
    result = {}
    for name in poses[0]:
        values = [pose[name] for pose in poses]
        if name in faces:
            when, chosen = zip(*written["faces"][name]) if name in written["faces"] else (times, values)
            for variant in faces[name]:
                result[paths[f"{name}_{variant}"]] = {"active": keys(when, [int(it == variant) for it in chosen], "step")}
        elif isinstance(values[0], bool):
            result[paths[name]] = {"active": keys(times, [int(value) for value in values], "step")}
        else:
            uses = [at_rest.get(name, 0)] + [pose[name] for it in all_clips for pose in it["poses"] if name in pose]
            track = result[paths[name]] = {}
            if any(isinstance(use, tuple) for use in uses):
                moves = [[round(v / PIXELS_PER_UNIT, 3) for v in value] if isinstance(value, tuple) else [0, 0] for value in values]
                track["offset"] = keys(times, moves, "sine_in_out")
            if not all(isinstance(use, tuple) for use in uses):
                track["rotation"] = keys(times, [0 if isinstance(value, tuple) else value for value in values], "sine_in_out")
    return {"length": written["length"], "loop": written["loop"], "tracks": result}
