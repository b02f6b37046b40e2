"""What leads from one motion to the next: the same for all runners, each with the gaits of his own."""
import re
from pathlib import Path

from .gaits import RUN, SPRINT
from .motions import SHARED

OWN = ("run", "sprint", "land", "idle", "intro")
FASTER, SLOWER = 34, 32  # units a second at which he begins and ends to sprint


def to(state, *when, blend=0.1, **more):
    return {"to": state, "when": list(when), "blend": blend, **more}


def shape(on_enter, on_exit="None"):
    return [{"type": "SMBCharacterHelper", "m_onEnterOperation": on_enter, "m_onExitOperation": on_exit}]


def animator(output, person):
    def state(name, *transitions, **more):
        folder = person.folder if name in OWN else SHARED
        return {"name": name, "clip": f"{folder}/{name}", **more, "transitions": list(transitions)}

    def keeps_pace(name, speed, *transitions, **more):
        return state(name, *transitions, speed=1 / speed, speedBy="Speed_Value", **more)

    # Triggers stay set until a transition takes them: here only those that always are.
    moves = [to("catch", "On_Enable_Grapnel"), to("roll", "Enable_Roll", blend=0.03), to("jump", "Enable_Jump", blend=0.04),
             to("grind", "Enable_Grind"), to("spring", "Spring_Jump_Value > 0", blend=0.06), to("fall", "Falling_Value > 1"),
             to("lunge", "Enable_Lungeing", blend=0.06)]
    acts = [move for move in moves if move["to"] in ("catch", "roll", "jump", "spring", "fall")]
    triggers, flags, numbers = parameters()
    output.write(f"resources/{person.folder}/runner.animator.json", {
        "parameters": {**{name: "trigger" for name in triggers}, **{name: False for name in flags},
                       **{name: 0.0 for name in numbers}},
        "layers": [{
            "name": "Body",
            "any": [to("run", "On_Reset"), to("get_up", "On_Revive", blend=0.08),
                    to("second_chance", "On_Force_Korvo_Revive", blend=0.1), to("thrown", "On_Death_Rebound", blend=0.04),
                    to("tripped", "On_Death_Trip", blend=0.04), to("lost", "On_Run_Into_Gap"),
                    to("stumble", "On_Stumble", blend=0.05), to("slam", "On_Slam", blend=0.04), to("cheer", "On_Celebrate"),
                    to("intro", "On_Intro"), to("intro", "On_Intro_Short"), to("hop", "On_Rail_Hop", blend=0.04),
                    to("punch", "On_Lunge_Kill", "Enable_Lungeing", blend=0.03)],
            "states": [
                keeps_pace("run", RUN, *moves, to("sprint", f"Speed_Value > {FASTER}", blend=0.2, inStep=True),
                           to("idle", "Speed_Value < 1", blend=0.2), hooks=shape("SwitchToSkeleton")),
                keeps_pace("sprint", SPRINT, *moves, to("run", f"Speed_Value < {SLOWER}", blend=0.2, inStep=True)),
                keeps_pace("land", RUN, *moves, to("run", afterClip=True, blend=0)),
                state("idle", *moves, to("run", "Speed_Value > 1", blend=0.15)),
                keeps_pace("intro", RUN, *moves, to("run", afterClip=True, blend=0), to("idle", "Speed_Value < 1", blend=0.2)),
                state("jump", to("spring", "Spring_Jump_Value > 0", blend=0.06), to("roll", "Enable_Roll", blend=0.03), to("catch", "On_Enable_Grapnel"),
                      to("fall", "Falling_Value > 1", blend=0.12), to("grind", "Enable_Grind"), to("land", "!Enable_Jump", blend=0.05)),
                state("fall", to("spring", "Spring_Jump_Value > 0", blend=0.06), to("catch", "On_Enable_Grapnel"), to("roll", "Enable_Roll", blend=0.03), to("grind", "Enable_Grind"),
                      to("jump", "Enable_Jump"), to("land", "Falling_Value < 1", blend=0.05)),
                state("roll", to("jump", "Enable_Jump", blend=0.05), to("run", "!Enable_Roll", blend=0.08),
                      hooks=shape("SwitchToBall", "SwitchToSkeleton")),
                state("slam", to("roll", "On_SlamEnd", "Enable_Roll", blend=0.03), to("land", "On_SlamEnd", blend=0.05),
                      to("land", "!Enable_Roll", blend=0.05)),
                state("grind", to("jump", "Enable_Jump", blend=0.04), to("roll", "Enable_Roll", blend=0.03),
                      to("fall", "Falling_Value > 1"), to("run", "!Enable_Grind")),
                state("hop", to("jump", "Enable_Jump"), to("fall", "Falling_Value > 1"), to("grind", "Enable_Grind", blend=0.05),
                      to("run", afterClip=True)),
                state("spring", to("grind", "Enable_Grind"), to("land", "Spring_Jump_Value = 0", blend=0.05),
                      to("soar", "Spring_Jump_Value > 0.9", blend=0.25)),
                state("soar", to("grind", "Enable_Grind"), to("land", "Spring_Jump_Value = 0", blend=0.05)),
                state("catch", to("fall", "!On_Enable_Grapnel"), to("hang", afterClip=True, blend=0.35)),
                state("hang", to("fall", "!On_Enable_Grapnel", blend=0.15)),
                state("lunge", *moves[:-1], to("run", "!Enable_Lungeing", blend=0.15)),
                state("punch", to("lunge", "Enable_Lungeing", afterClip=True), to("run", "!Enable_Lungeing", blend=0.15)),
                state("lost", to("lying", "On_Death")), state("stumble", *moves[:2], to("run", afterClip=True)),
                state("thrown", to("lying_back", "On_Death")), state("tripped", to("lying", "On_Death")),
                state("lying"), state("lying_back"), state("get_up", *acts, to("run", afterClip=True)),
                state("second_chance", *acts, to("run", afterClip=True)), state("cheer", to("run", afterClip=True))]},
            {"name": "Lean", "states": [state("lean", placeBy="Direction_Value")]},
            {"name": "Weight", "any": [to("squash", "On_Land", blend=0)],
             "states": [{"name": "upright"}, state("squash", to("upright", afterClip=True))]},
            {"name": "Eyes", "any": [to("ahead", "On_ExitTunnel", blend=0.2), to("look_round", "On_EnterTunnel", blend=0.2)],
             "states": [{"name": "ahead"}, state("look_round")]}]})


def parameters():
    """The names that the game sets, from the one list that there is."""
    header = Path(__file__).resolve().parents[2] / "game/runner/character/animation_controller.h"
    text = header.read_text()
    return [re.findall(r"\w+", re.search(rf"#define ANIMATOR_{kind}((?:.*\\\n)*.*\n)", text).group(1))
            for kind in ("TRIGGERS", "BOOLS", "FLOATS")]
