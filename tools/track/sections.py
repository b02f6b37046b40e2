"""Track sections: what comes after what on the track, the same in every zone.

A section is a list of segments, a segment three lanes of 30 units and what stands on them:

    Segment("Gap Straight Gap", Rings(LEFT, 2, 26), Obstacle("Low", MIDDLE, 15))

Mind the time it takes to build: each piece, obstacle and object costs a physics step, while the runner comes nearer at
up to 41 units a second. 15 to 20 of them on a segment are the most.
"""
import copy

from .pieces import LANES, LENGTH, LEVEL, WIDTH

LEFT, MIDDLE, RIGHT = 0, 1, 2
OTHER_SIDE = {"Left": "Right", "Right": "Left", "DoubleLeft": "DoubleRight", "DoubleRight": "DoubleLeft"}
HARDEST = 6  # the number of speed levels: difficulty goes from 1 to this
RINGS, ENEMIES, ORBS = "Rings", "Enemies", "Orbs"


def at(lane, z, y=0):
    return [(lane - 1) * WIDTH, y, z]


# --- what stands on a segment ----------------------------------------------------------------------------------------
class Obstacle:
    """`lane`: where it stands; wide ones take the middle one and more."""
    kind = "obstacle"

    def __init__(self, what, lane, z, placement="Single", level=0):
        if placement != "Single" and lane != MIDDLE:
            raise ValueError(f"A {what} over several lanes stands around the middle one")
        shift = {"DoubleLeft": -0.5, "DoubleRight": 0.5}.get(placement, 0)
        self.name, self.position = what, at(lane + shift, z, level * LEVEL)
        self.components = [{"type": "TrackObstacle", "m_type": what, "m_placement": placement, "m_lane": LANES[lane]}]


class Thing:
    kind = "object"

    def __init__(self, component, lane, z, y=0, **fields):
        own = {key: fields.pop(key) for key in ("m_grapnelAngle",) if key in fields}
        self.name, self.position = component, at(lane, z, y)
        self.components = [{"type": "TrackObject", "m_lane": LANES[lane], **own}, {"type": component, **fields}]

    def moving(self, speed, distance):
        """Runs along its lane once the runner is that near; negative speeds come towards him."""
        level = {"m_ProgressCurve": {"keys": [[0, 0], [1, 1]]}, "m_minSpeed": speed, "m_MaxSpeed": speed,
                 "m_Duration": 1}
        self.components += [{"type": "TrackMovable", "m_activationDistance": distance},
                            {"type": "SpeedDescriptor", "m_speeds": [level]}]
        return self


def Rings(lane, start, end, spacing=2.0, colour="Gold", level=0, **fields):
    count = int((end - start) / spacing + 1e-6) + 1
    points = [{"m_offset": [0, 0, i * spacing]} | ({} if colour == "Gold" else {"m_type": colour})
              for i in range(count)]
    return Thing("LightWeightRingStreak", lane, start, level * LEVEL, m_ringPoints=points,
                 m_endPointOffset=[0, 0, (count - 1) * spacing], **fields)


def Orbs(lane, start, end, **more):
    return Rings(lane, start, end, colour="Blue", **more)


def Hanging(start, end, first, last):
    """Rings below the beam that swing from one angle to another."""
    return Rings(MIDDLE, start, end, 1.5, m_isGrapnelStreak=True, m_beamStartAngle=first, m_beamEndAngle=last)


def PowerUp(lane, z, what="RandomPowerUp", **fields):
    return Thing("PowerUp", lane, z, m_powerUpType=what, **fields)


def Enemy(what, lane, z):
    enemy = Thing("Enemy", lane, z, m_kind=what)
    return enemy.moving(-6, 70) if what == "Rollik" else enemy


def RailsSpring(lane, z, segments=4):
    return Thing("Spring", lane, z, m_type="Arcing", m_targetLevel="Rails", m_numSegmentsToSpawn=segments)


def Arc(spring, count=16):
    """Rings along the jump from a spring on the same segment."""
    rings = Thing("LightWeightRingStreak", MIDDLE, 0, m_ringPoints=[{} for _ in range(count)])
    rings.position, rings.spring = spring.position, spring
    rings.components[0] = spring.components[0]
    return rings


def Spring(lane, z):
    """High up and down again on the main track."""
    return Thing("Spring", lane, z, m_type="Arcing", m_targetLevel="Main")


def Checkpoint(z, **fields):
    return Thing("SlowdownCheckpoint", MIDDLE, z, m_endOnLunge=False, **fields)


def Lesson(name, checkpoint):
    """The analysts hear when the player has learned it."""
    checkpoint.components.append({"type": "FTUEActionTelemetryEvent", "m_StepID": "lesson_" + name, "m_StepName": name,
                                  "m_PhasesToSendOn": "Tutorial_Gameplay"})
    return checkpoint


def Page(name, z, opens=True, **fields):
    return Thing("OverlayTrigger", MIDDLE, z, m_page=name, m_behaviour="OpenPage" if opens else "ClosePage", **fields)


# --- segments --------------------------------------------------------------------------------------------------------
class Segment:
    """`lanes`: the piece of each lane, from the left. "-" for none, "Rail" and "Beam", "Straight+1" for one that
    begins a level higher."""

    def __init__(self, lanes="Straight Straight Straight", *things, type="Normal", tunnels="", **fields):
        self.lanes, self.things = lanes.split(), things
        self.fields = ({} if type == "Normal" else {"m_type": type}) | fields
        if tunnels:
            self.fields["m_goingToTunnels"] = [lane in tunnels.split() for lane in LANES]

    def template(self, name):
        children, pieces, names = [], [], {"obstacle": [], "object": []}
        for lane, text in enumerate(self.lanes):
            what, _, level = text.partition("+")
            if what == "-":
                pieces.append(None)
                continue
            fields = {"m_lane": LANES[lane]}
            fields |= {"Rail": {"m_isRail": True}, "Beam": {"m_isGrapnel": True}}.get(what, {"m_type": what})
            if level:
                fields["m_level"] = int(level)
            pieces.append(LANES[lane])
            children.append({"name": LANES[lane], "position": at(lane, 0, LEVEL * int(level or 0)),
                             "components": [{"type": "TrackPiece", **fields}]})
        titles = {thing: f"{thing.name} {number}" for number, thing in enumerate(self.things, 1)}
        for thing, title in titles.items():
            components = thing.components
            if spring := getattr(thing, "spring", None):
                components = components[:-1] + [components[-1] | {"m_ownerSpring": "../" + titles[spring]}]
            names[thing.kind].append(title)
            children.append({"name": title, "position": thing.position, "components": components})
        fields = {"m_pieces": pieces, **self.fields}
        if None in pieces:
            fields["m_endPositions"] = [at(lane, LENGTH) for lane in range(3)]
        for kind, field in (("obstacle", "m_obstacles"), ("object", "m_objects")):
            if names[kind]:
                fields[field] = names[kind]
        return {"name": name, "components": [{"type": "TemplateSegment", **fields}], "children": children}


class Section:
    def __init__(self, name, *segments, track="Main", themes=(), hardest=HARDEST, easiest=1, **flags):
        self.name, self.segments, self.fields = name, segments, {}
        if track != "Main":
            self.fields["m_type"] = track
        self.fields |= {"m_difficultyMin": easiest, "m_difficultyMax": hardest}
        if themes:
            self.fields["m_themes"] = ", ".join(themes)
        self.fields |= flags

    def mirrored(self):
        """The same with left and right exchanged, so that players meet it twice as seldom; none when it looks the same."""
        section = copy.deepcopy(self)
        section.name += " mirrored"
        for segment in section.segments:
            segment.lanes.reverse()
            for thing in segment.things:
                thing.position = [0 - thing.position[0], *thing.position[1:]]  # not -0.0
                thing.components = [{key: OTHER_SIDE.get(value, value) if isinstance(value, str) else value
                                     for key, value in component.items()} for component in thing.components]
        return None if section.looks() == self.looks() else section

    def looks(self):
        def of(thing):
            return str((thing.position, thing.components))
        return [(segment.lanes, sorted(map(of, segment.things))) for segment in self.segments]

    def write(self, output, groups):
        segments = [segment.template(f"{self.name.title().replace(' ', '')}{i}-{len(self.segments)}")
                    for i, segment in enumerate(self.segments, 1)]
        fields = self.fields | {"m_templateSegments": [segment["name"] for segment in segments]}
        if groups:
            fields["m_groupMask"] = groups
        root = {"name": self.name, "components": [{"type": "TemplateSection", **fields}], "children": segments}
        return output.template(f"Track/sections/{self.name}", root)
