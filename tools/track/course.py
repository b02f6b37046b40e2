"""All sections of the game's track. See sections.py for the words they are written in."""
from .sections import (ENEMIES, LEFT, MIDDLE, ORBS, RIGHT, RINGS, Arc, Checkpoint, Enemy, Hanging, Lesson, Obstacle, Orbs,
                       Page, PowerUp, RailsSpring, Rings, Section, Segment, Spring, Thing)

PLAIN = "Straight Straight Straight"
RAILS = "Rail Rail Rail"


def warm_up():
    """For the first twenty seconds, and for who hasn't met a junction yet. Only in the middle something hard, once a section: who
    follows the rings is led around it, and who doesn't move at all soon runs into it."""
    return [
        Section("stroll",
                Segment(PLAIN, Rings(LEFT, 8, 28)),
                Segment(PLAIN, Rings(LEFT, 2, 18), Obstacle("Block", MIDDLE, 14), Orbs(MIDDLE, 20, 28)), hardest=1),
        Section("first hurdle",
                Segment(PLAIN, Rings(RIGHT, 4, 12), Obstacle("Low", RIGHT, 18), Rings(RIGHT, 24, 28), PowerUp(LEFT, 18)),
                Segment(PLAIN, Obstacle("Block", MIDDLE, 16), Orbs(LEFT, 4, 24), Orbs(RIGHT, 4, 24)), hardest=1),
        Section("first bar",
                Segment(PLAIN, Rings(RIGHT, 6, 28), Obstacle("Medium", LEFT, 18)),
                Segment(PLAIN, Rings(RIGHT, 2, 26), Obstacle("High", MIDDLE, 20)), hardest=1),
        Section("first crab",
                Segment(PLAIN, Rings(LEFT, 2, 28), Enemy("Crab", RIGHT, 20)),
                Segment(PLAIN, Rings(LEFT, 2, 26), Obstacle("Block", MIDDLE, 18)), hardest=1),
        Section("first pad",
                Segment(PLAIN, Thing("Lungepad", RIGHT, 10), Rings(RIGHT, 4, 28)),
                Segment(PLAIN, Rings(RIGHT, 2, 26), Obstacle("Block", MIDDLE, 20), Orbs(LEFT, 10, 26)), hardest=1),
        Section("first bee",
                Segment(PLAIN, Rings(LEFT, 4, 28), Enemy("Bee", RIGHT, 18)),
                Segment(PLAIN, Obstacle("High", MIDDLE, 14), Rings(LEFT, 2, 10), Orbs(LEFT, 14, 28), PowerUp(RIGHT, 22)),
                hardest=1),
        Section("first mines",
                Segment(PLAIN, Rings(LEFT, 4, 28), Obstacle("Mine", RIGHT, 18)),
                Segment(PLAIN, Rings(LEFT, 2, 24), Obstacle("Block", MIDDLE, 18), Obstacle("Mine", RIGHT, 18)), hardest=1),
        Section("first hoop",
                Segment(PLAIN, Obstacle("Low", RIGHT, 18), Thing("Hoop", RIGHT, 18), Rings(RIGHT, 8, 28)),
                Segment("Straight Gap Straight", Rings(RIGHT, 2, 24), PowerUp(LEFT, 16)), hardest=1),
    ]


def main():
    ordinary = warm_up() + [
        Section("rings",
                Segment(PLAIN, Rings(LEFT, 3, 25), Rings(RIGHT, 12, 28), Obstacle("Block", MIDDLE, 22)),
                Segment(PLAIN, Rings(MIDDLE, 9, 27), PowerUp(RIGHT, 12, "RandomGRNorRingBundles"), PowerUp(MIDDLE, 5),
                        Obstacle("Block", MIDDLE, 22, "DoubleSides")),
                themes=[RINGS], easiest=2),
        Section("barriers",
                Segment(PLAIN, Obstacle("Block", LEFT, 18), Obstacle("Low", MIDDLE, 18), Obstacle("High", RIGHT, 18),
                        Rings(MIDDLE, 10, 26)),
                Segment(PLAIN, Enemy("Crab", MIDDLE, 16), Rings(LEFT, 6, 24), PowerUp(RIGHT, 18)),
                themes=[ENEMIES], easiest=2),
        Section("hurdles",
                Segment(PLAIN, Obstacle("High", MIDDLE, 16, "Triple"), Rings(MIDDLE, 8, 24)),
                Segment(PLAIN, Obstacle("Low", MIDDLE, 18, "Triple"), Rings(MIDDLE, 10, 26),
                        PowerUp(LEFT, 28, "RandomGRNorRingBundles")),
                themes=[RINGS], easiest=2),
        Section("open lane",
                Segment(PLAIN, Obstacle("Block", MIDDLE, 21, "DoubleLeft"), Orbs(RIGHT, 6, 24)),
                Segment(PLAIN, Obstacle("Block", RIGHT, 22), Orbs(MIDDLE, 8, 26), PowerUp(LEFT, 27)),
                themes=[ORBS], easiest=2),
        Section("guards",
                Segment(PLAIN, Enemy("Crab", LEFT, 12), Enemy("Bee", RIGHT, 12), Rings(MIDDLE, 4, 24), PowerUp(LEFT, 24)),
                Segment(PLAIN, Enemy("Crab", LEFT, 10), Orbs(RIGHT, 6, 26),
                        Obstacle("Block", MIDDLE, 22, "DoubleLeft")),
                themes=[ENEMIES, ORBS], easiest=2),
        Section("spring",
                Segment(PLAIN, Rings(MIDDLE, 4, 16), RailsSpring(MIDDLE, 20), Obstacle("Low", LEFT, 20),
                        Obstacle("Low", RIGHT, 20)),
                Segment(PLAIN, Rings(LEFT, 4, 24), Obstacle("Block", MIDDLE, 20)),
                easiest=2),
        leap(),
        Section("pads",
                Segment(PLAIN, Thing("Lungepad", MIDDLE, 10), Rings(MIDDLE, 14, 28), Obstacle("Block", LEFT, 18),
                        Obstacle("Block", RIGHT, 18)),
                Segment(PLAIN, Enemy("Crab", LEFT, 10), Enemy("Crab", MIDDLE, 14),
                        Enemy("Crab", RIGHT, 18), PowerUp(LEFT, 24, "RandomGRNorRingBundles")),
                themes=[ENEMIES], easiest=2),
        Section("hoops",
                Segment(PLAIN, Obstacle("Low", LEFT, 14), Thing("Hoop", LEFT, 14), Rings(LEFT, 6, 22),
                        Obstacle("Block", RIGHT, 14)),
                Segment(PLAIN, Obstacle("Low", RIGHT, 16), Thing("Hoop", RIGHT, 16), Rings(RIGHT, 8, 24),
                        Enemy("Bee", LEFT, 16), PowerUp(MIDDLE, 20)),
                themes=[RINGS], easiest=2),
        Section("beam",
                Segment(PLAIN, PowerUp(MIDDLE, 20, "Grapnel", m_alwaysSpawnSuringFTUEIfNotRandom=True),
                        Rings(LEFT, 4, 24), Rings(RIGHT, 4, 24)),
                Segment(PLAIN, Obstacle("Block", MIDDLE, 22)),
                easiest=2),
        Section("parade",  # one roll smashes them all
                Segment(PLAIN, Enemy("Crab", MIDDLE, 10), Enemy("Crab", MIDDLE, 16), Enemy("Crab", MIDDLE, 22),
                        Obstacle("Block", LEFT, 20), Rings(RIGHT, 4, 26)),
                Segment(PLAIN, Orbs(LEFT, 8, 26), Orbs(MIDDLE, 8, 18), Obstacle("Block", MIDDLE, 24), PowerUp(RIGHT, 20)),
                themes=[ENEMIES], easiest=2),
        Section("rollers",
                Segment(PLAIN, Enemy("Rollik", LEFT, 26), Enemy("Rollik", RIGHT, 22), Rings(MIDDLE, 4, 24)),
                Segment(PLAIN, Obstacle("Block", MIDDLE, 20), Orbs(LEFT, 4, 24), PowerUp(RIGHT, 15)),
                themes=[ENEMIES], easiest=2),
        Section("roller",
                Segment(PLAIN, Enemy("Rollik", MIDDLE, 24), Rings(LEFT, 4, 26), Obstacle("Low", RIGHT, 16)),
                Segment(PLAIN, Enemy("Crab", RIGHT, 12), Orbs(MIDDLE, 10, 26), Obstacle("Block", LEFT, 22)),
                themes=[ENEMIES, ORBS], easiest=2),
        Section("mines",
                Segment(PLAIN, Rings(LEFT, 4, 26), Obstacle("Mine", MIDDLE, 12), Obstacle("Mine", RIGHT, 12)),
                Segment(PLAIN, Obstacle("Mine", LEFT, 6), Obstacle("Block", MIDDLE, 22), Rings(MIDDLE, 2, 10), Rings(RIGHT, 14, 26)),
                themes=[RINGS], easiest=2),
        Section("steps",
                Segment("HalfUp Straight Straight", Rings(MIDDLE, 4, 26)),
                Segment("Straight+1 Straight Straight", Rings(LEFT, 4, 26, level=1), Enemy("Crab", MIDDLE, 16),
                        Obstacle("Block", RIGHT, 16)),
                Segment("HalfDown+1 Straight Straight", Rings(MIDDLE, 4, 26), PowerUp(RIGHT, 15)),
                themes=[RINGS, ENEMIES], easiest=2),
        Section("terrace",
                Segment("HalfUp HalfUp HalfUp"),
                # What is high stands first: over the crest a gap would be seen too late.
                Segment("Straight+1 Straight+1 Straight+1", Obstacle("Block", LEFT, 16, level=1),
                        Obstacle("Low", MIDDLE, 16, level=1), Rings(MIDDLE, 8, 24, level=1)),
                Segment("Straight+1 Gap+1 Straight+1", Rings(LEFT, 4, 26, level=1), Orbs(RIGHT, 4, 26, level=1)),
                Segment("HalfDown+1 HalfDown+1 HalfDown+1"),
                themes=[RINGS, ORBS], easiest=2),
        # --- from the third speed level on
        Section("rings weave",
                Segment(PLAIN, Rings(LEFT, 2, 12), Rings(MIDDLE, 16, 26), Obstacle("Block", LEFT, 21), Obstacle("Block", RIGHT, 21)),
                Segment(PLAIN, Rings(RIGHT, 2, 20), Obstacle("Block", MIDDLE, 18), Rings(MIDDLE, 24, 28), PowerUp(LEFT, 18)),
                themes=[RINGS], hardest=4, easiest=3),
        Section("gift",
                Segment(PLAIN, PowerUp(LEFT, 26), Obstacle("Medium", LEFT, 17), Obstacle("Block", MIDDLE, 17),
                        Rings(RIGHT, 4, 24)),
                Segment(PLAIN, Rings(RIGHT, 2, 8), Rings(MIDDLE, 12, 26), Obstacle("Block", RIGHT, 22)),
                themes=[RINGS], easiest=3),
        Section("gap",
                # First, and behind the crate of another section, the gap would be seen too late.
                Segment(PLAIN, Orbs(MIDDLE, 4, 26), PowerUp(RIGHT, 8), Obstacle("Block", MIDDLE, 22, "DoubleSides")),
                Segment("Straight Gap Straight", Rings(MIDDLE, 6, 24), PowerUp(LEFT, 18, "RandomGRNorRingBundles")),
                themes=[ORBS], easiest=3),
        Section("gaps",
                Segment("Gap Straight Gap", Rings(MIDDLE, 4, 26)),
                Segment("Straight Gap Straight", Orbs(LEFT, 4, 26), Obstacle("Block", RIGHT, 15),
                        PowerUp(RIGHT, 24)),
                themes=[RINGS, ORBS], easiest=3),
        Section("minefield",
                Segment(PLAIN, Obstacle("Mine", LEFT, 8), Obstacle("Mine", MIDDLE, 16), Obstacle("Mine", RIGHT, 24)),
                Segment(PLAIN, Obstacle("Mine", MIDDLE, 6), Obstacle("Mine", LEFT, 14), Obstacle("Mine", RIGHT, 14),
                        Obstacle("Mine", MIDDLE, 22)),
                Segment("Gap Straight Straight", Obstacle("Block", MIDDLE, 20), Rings(RIGHT, 8, 24),
                        PowerUp(RIGHT, 27, "RandomGRNorRingBundles")),
                themes=[ENEMIES, RINGS], easiest=3),
        # --- from the fourth on
        Section("bridge",
                Segment("Straight HalfUp Straight", Obstacle("Block", LEFT, 16), Obstacle("Block", RIGHT, 16)),
                # The crates hide the traps from who hops down: they lie far enough behind.
                Segment("Straight Gap+1 Straight", Rings(MIDDLE, 6, 24, level=1), Obstacle("Trap", LEFT, 20),
                        Obstacle("Trap", RIGHT, 26)),
                Segment("Straight HalfDown+1 Straight", Orbs(LEFT, 4, 24),
                        Orbs(RIGHT, 4, 24)),
                themes=[RINGS], easiest=4),
        Section("tower",
                Segment("Up Straight Straight", Rings(MIDDLE, 4, 24)),
                Segment("Straight+2 Straight Straight", Rings(LEFT, 4, 24, level=2), Obstacle("High", MIDDLE, 14),
                        Obstacle("Block", RIGHT, 14)),
                Segment("Down+2 Straight Straight", Enemy("Bee", MIDDLE, 15), Orbs(RIGHT, 4, 24),
                        PowerUp(MIDDLE, 24)),
                themes=[RINGS, ENEMIES], easiest=4),
        Section("storm",
                Segment(PLAIN, Enemy("BeeWithAttack", MIDDLE, 24), Obstacle("Low", LEFT, 14),
                        Obstacle("High", RIGHT, 14)),
                Segment(PLAIN, Obstacle("Block", MIDDLE, 8), Obstacle("Trap", LEFT, 20), Obstacle("Medium", RIGHT, 20),
                        Orbs(MIDDLE, 14, 26), PowerUp(LEFT, 27)),
                themes=[ENEMIES, ORBS], easiest=4),
        # --- when they are asked for; nobody rolls on rails, or is hurt by what is hard
        Section("ground rails",
                Segment(RAILS, Rings(MIDDLE, 4, 26)),
                Segment(RAILS, Rings(LEFT, 4, 26), Obstacle("Low", MIDDLE, 16)),
                Segment(RAILS, Rings(RIGHT, 4, 26), Obstacle("Mine", MIDDLE, 16)), m_isGroundRails=True),
        Section("ground rails hop",
                Segment(RAILS, Rings(LEFT, 8, 26)),
                Segment(RAILS, Rings(LEFT, 2, 10), Obstacle("Mine", LEFT, 22), Rings(MIDDLE, 14, 28)),
                Segment(RAILS, Orbs(MIDDLE, 4, 12), Obstacle("Low", MIDDLE, 20), Orbs(RIGHT, 14, 28)), m_isGroundRails=True),
        Section("ground rails gate",
                Segment(RAILS, Orbs(LEFT, 8, 26), Orbs(RIGHT, 8, 26)),
                Segment(RAILS, Obstacle("Mine", MIDDLE, 14), Rings(RIGHT, 4, 24)),
                Segment(RAILS, Rings(RIGHT, 2, 12), Rings(MIDDLE, 16, 28), Obstacle("Low", RIGHT, 22)), m_isGroundRails=True),
    ]
    return ordinary + [mirrored for section in ordinary if (mirrored := section.mirrored())] + [
        Section("tunnel exit",
                Segment(), Segment(PLAIN, Rings(MIDDLE, 8, 24)), m_isTunnelExit=True),
    ]


def leap():
    """At the highest speed he comes down on the third segment."""
    spring = Spring(MIDDLE, 12)
    return Section("leap",
                   Segment(PLAIN, spring, Arc(spring), Obstacle("Low", LEFT, 18), Obstacle("High", RIGHT, 18)),
                   Segment(PLAIN, Orbs(LEFT, 14, 26), Orbs(RIGHT, 14, 26)), Segment(),
                   themes=[RINGS], easiest=2)


def junctions():
    """Lanes that turn lead into a tunnel; nobody can leave them any more."""
    return [
        Section("split",
                Segment(PLAIN, Thing("Splitter", MIDDLE, 25)),
                Segment("TurnLeft Straight TurnRight", Obstacle("Block", MIDDLE, 20), type="ForkSplit",
                        tunnels="Left Right")),
        Section("left",
                Segment(PLAIN, Rings(LEFT, 6, 26)), Segment("TurnLeft Straight Straight", type="ForkLeft",
                                                            tunnels="Left")),
        Section("right",
                Segment(PLAIN, Rings(RIGHT, 6, 26)), Segment("Straight Straight TurnRight", type="ForkRight",
                                                             tunnels="Right")),
        Section("three",
                Segment(PLAIN, Rings(MIDDLE, 6, 26)),
                Segment("TurnLeft Straight TurnRight", type="Fork3", tunnels="Left Right")),
    ]


def rails():
    weave = Section("rail weave",
                    Segment(RAILS, Rings(LEFT, 2, 12), Rings(RIGHT, 16, 26), type="Rail"),
                    Segment(RAILS, Orbs(MIDDLE, 4, 26), type="Rail"), track="Rails")
    return [
        Section("rail rings",
                Segment(RAILS, Rings(MIDDLE, 4, 26), type="Rail"), Segment(RAILS, Rings(LEFT, 2, 26), type="Rail"),
                track="Rails"),
        weave, weave.mirrored(),
    ]


def beam():
    return [
        Section("beam rings",
                Segment("- Beam -", Hanging(3, 27, -30, 30), type="Energy"), track="Grapnel"),
        Section("beam swing",
                Segment("- Beam -", Hanging(3, 27, 30, -30), type="Energy"), track="Grapnel"),
    ]


def boss():
    """Room to dodge what a boss throws, and in each section something to knock back at him."""
    mine = lambda lane, z: Thing("BossMine", lane, z)
    target = lambda lane, z: Thing("BossMine", lane, z, m_type="Interactable")

    def hurdles(name, *prizes, **difficulty):
        return Section(name, Segment(PLAIN, Obstacle("Low", MIDDLE, 15, "Triple"), *prizes),
                       Segment(PLAIN, target(LEFT, 10), mine(MIDDLE, 20), Orbs(RIGHT, 4, 24)), **difficulty)

    return [
        Section("boss open",
                Segment(PLAIN, mine(LEFT, 15), mine(RIGHT, 15), Orbs(MIDDLE, 4, 24)), Segment(PLAIN, target(MIDDLE, 15))),
        # Who has gold rings survives a slip. They lead past the mines, and take no orb's place: without these nobody lunges.
        hurdles("boss hurdles", Rings(RIGHT, 20, 28), hardest=3),
        hurdles("boss hurdles late", easiest=4),
        Section("boss gap",
                Segment("Straight Gap Straight", target(LEFT, 24), PowerUp(RIGHT, 15)),
                Segment(PLAIN, Orbs(MIDDLE, 4, 24)), easiest=2),
        Section("boss tunnel exit",
                Segment(), Segment(), m_isTunnelExit=True),
    ]


def special():
    """Sections that TracksManager asks for by its fields."""
    tutorial = dict(m_isTutorial=True)
    learned = lambda z, **locked: Page("gesture_success", z, **locked)
    return {
        "m_startSection": Section("start",
                Segment(PLAIN, Rings(MIDDLE, 12, 28)), Segment(PLAIN, Rings(MIDDLE, 4, 24))),
        "m_tunnelSection": Section("tunnel",
                Segment("Tunnel Tunnel Tunnel", type="Tunnel")),
        # Each lesson leaves the same way out to those who act at once and those who wait until time stands still: at 18
        # units a second he covers 9 more for each second of slowing down. A jump takes 12, and what is learned stays free.
        "m_FTUESection": Section(
            "tutorial",
            Segment(PLAIN, Rings(MIDDLE, 4, 26)),
            Segment(PLAIN, Lesson("left", Checkpoint(4, m_endOnSwipeLeft=True, m_slowDownTime=1)),
                    Obstacle("Block", MIDDLE, 24), Obstacle("Block", RIGHT, 24)),
            Segment(PLAIN, Lesson("right", Checkpoint(4, m_endOnSwipeRight=True, m_ignoreLane2=True, m_ignoreLane3=True,
                                                      m_slowDownTime=1)),
                    Obstacle("Block", LEFT, 24), learned(27, m_JumpDisabled=True, m_RollDisabled=True)),
            Segment(PLAIN, Lesson("jump", Checkpoint(8, m_endOnSwipeUp=True, m_slowDownTime=0.6)),
                    Obstacle("Low", MIDDLE, 17, "Triple"),
                    Checkpoint(18.5, m_endOnSwipeDown=True, m_slowDownTime=0.15), Enemy("Crab", MIDDLE, 26)),
            Segment(PLAIN, learned(2, m_RollDisabled=True),
                    Lesson("roll", Checkpoint(14, m_endOnSwipeDown=True, m_slowDownTime=0.6)),
                    Obstacle("High", MIDDLE, 23, "Triple"), learned(29)),
            Segment(PLAIN, Lesson("lunge", Thing("SlowdownCheckpoint", MIDDLE, 6, m_slowDownTime=1)),
                    Enemy("Crab", LEFT, 24), Enemy("Crab", MIDDLE, 24), Enemy("Crab", RIGHT, 24)),
            # The page gives back all moves, before the end notes what was locked. Still lunging, the runner passes that
            # without another task.
            Segment(PLAIN, learned(3), Thing("SlowdownCheckpoint", MIDDLE, 10, m_tutorialEndCheckpoint=True),
                    Rings(MIDDLE, 4, 26)), **tutorial),
        "m_junctionFTUESection": Section(
            "junction tutorial",
                Segment(), Segment(PLAIN, Thing("Splitter", MIDDLE, 25)),
            Segment("TurnLeft Straight TurnRight", Obstacle("Block", MIDDLE, 20), type="ForkSplit",
                    tunnels="Left Right"), **tutorial),
        "m_bossTutorial": Section(
            "boss tutorial",
                Segment(PLAIN, Page("vorbald_ftue_01", 5)), Segment(PLAIN, Orbs(MIDDLE, 8, 26)),
            Segment(PLAIN, Page("vorbald_ftue_01", 3, False), Page("vorbald_ftue_02", 4)), Segment(PLAIN, Orbs(MIDDLE, 8, 26)),
            Segment(PLAIN, Page("vorbald_ftue_02", 3, False), Page("vorbald_ftue_03", 4, m_SetToMiddleLane=True),
                    Thing("BossMine", LEFT, 15), Thing("BossMine", RIGHT, 15)),
            # He has to roll just before the mine.
            Segment(PLAIN, Page("vorbald_ftue_03", 15, False), Checkpoint(16, m_endOnSwipeDown=True, m_slowDownTime=0.3),
                    Thing("BossMine", MIDDLE, 24, m_type="Interactable")),
            Segment(PLAIN, Page("vorbald_ftue_04", 5)), Segment(PLAIN, Orbs(MIDDLE, 8, 26)),
            Segment(PLAIN, Page("vorbald_ftue_04", 5, False, m_CompleteBossTutorial=True)), **tutorial),
        "Brund": Section(
            "brund tutorial",
                Segment(PLAIN, Rings(MIDDLE, 8, 26)),
            # As in the first lesson of all: his jump still carries him at the second checkpoint, whose page tells of the slam.
            Segment(PLAIN, Checkpoint(7, m_endOnSwipeUp=True, m_slowDownTime=0.4),
                    Checkpoint(18.5, m_endOnSwipeDown=True, m_slowDownTime=0.15),
                    *(Enemy("Crab", lane, 27) for lane in (LEFT, MIDDLE, RIGHT))),
            Segment(), Segment(PLAIN, Page("brund_slam", 15, False, m_completeTutorialForCharacters=["Brund"])), **tutorial),
        "Graff": Section(
            "graff tutorial",
                Segment(PLAIN, Rings(MIDDLE, 8, 26)),
            Segment(PLAIN, Checkpoint(6, m_endOnSwipeDown=True, m_slowDownTime=0.6), Enemy("Crab", LEFT, 20),
                    Enemy("Crab", RIGHT, 20), Rings(MIDDLE, 8, 26)),
            Segment(PLAIN, Page("None", 5, m_completeTutorialForCharacters=["Graff"])), **tutorial),
        "Ossik": Section(
            "ossik tutorial",
                Segment(PLAIN, Page("ossik_ftue_01", 5)),
            Segment(PLAIN, *(Rings(lane, 8, 26) for lane in (LEFT, MIDDLE, RIGHT))),  # who doesn't roll loses them at most
            Segment(PLAIN, Page("ossik_ftue_01", 3, False), Page("ossik_ftue_02", 4)),
            # Time waits for who hasn't rolled yet. From the first row on one mine sets off the next, beside the middle lane.
            # His wave reaches 45 units, so the words can't come earlier. At the highest speed, too, they stay for one and a half
            # seconds, unless the checkpoint's page takes their place.
            Segment(PLAIN, Checkpoint(8, m_endOnSwipeDown=True, m_slowDownTime=0.4, m_ignoreIfActionPerformedThisRun=True),
                    *(Obstacle("Mine", lane, 20) for lane in (LEFT, MIDDLE, RIGHT))),
            Segment(PLAIN, Page("ossik_ftue_02", 7, False),
                    Page("ossik_ftue_03", 8, m_completeTutorialForCharacters=["Ossik"]),
                    *(Obstacle("Mine", lane, z) for z in (2, 14, 26) for lane in (LEFT, RIGHT))),
            Segment(), Segment(PLAIN, Page("ossik_ftue_03", 12, False)), **tutorial),
    }


GROUPS = {"Main": (0, main), "Boss": (1, boss), "Grapnel": (2, beam), "Rails": (3, rails), "Junctions": (4, junctions)}


def write(output):
    """The lists of all groups. Returns the special sections' templates by field or character."""
    for name, (number, sections) in GROUPS.items():
        output.asset(f"Track/{name}", "TemplateSectionList",
                     {"m_templates": [s.write(output, 1 << number) for s in sections()]})
    return {name: section.write(output, 0) for name, section in special().items()}
