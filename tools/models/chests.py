"""The chests: a model for each kind that a player can own, and the moves that they all share.

    blender -b -P chests.py -- export DIR            KIND.glb with the parts body and lid, and moves.glb with joints and clips
    blender -b -P chests.py -- icons DIR             chest-KIND.png: closed ones on a clear background, for cards and the shop
    blender -b -P chests.py -- sheet FILE W H N      all of them, closed and open

Made like the pieces of the board. Both parts stand on the origin of the chest; the moves take them by their joints.
"""
import bpy, bmesh, math, os, sys
sys.path.insert(0, os.path.dirname(os.path.abspath(__file__)))
import board, figures, kit, motion
from board import paint, place, rectangle, Shape
from mathutils import Quaternion, Vector

WIDE, DEEP, HIGH = 1.3, 0.86, 0.56      # the body; the lid's arc stands on its rim
HINGE = (0, DEEP / 2, HIGH)
WALL = 0.07


class Look:
    def __init__(self, main, dark, metal, bright, arch=0.86, bands=(-0.5, 0.0, 0.5), inside='wood_dark', seal='flame', extras=()):
        self.main, self.dark, self.metal, self.bright = main, dark, metal, bright
        self.arch, self.bands, self.inside, self.seal, self.extras = arch, bands, inside, seal, extras


KINDS = {
    'broken': Look('#7C6A56', '#574836', 'iron', '#6E777C', 0.62, (-0.5, 0.5), seal='keyhole', extras=('patch', 'rope')),
    'basic': Look('#9C6336', '#6A4124', 'gold', 'gold_light', bands=(-0.34, 0.34)),
    'uncommon': Look('#5C9447', '#3D6B31', 'brass', '#E2B25C', 0.78, (-0.5, 0.0, 0.5), extras=('rings',)),
    'rare': Look('#8E989E', '#6C767D', '#3B4249', '#C9D2D6', 0.66, (-0.5, 0.0, 0.5), '#3B4249', extras=('rivets', 'rings', 'corners')),
    'epic': Look('#5B46B4', '#3A2C80', '#C3CEE2', '#F1F6FF', 1.0, (-0.5, 0.5), '#2A2158', '#D8DEFF', 'moon', ('moon', 'claws', 'stars')),
}


def crescent(radius, x=0, z=0, steps=10):
    """A moon with its horns up."""
    def spot(r, up, share, wide):
        a = math.pi * (1.5 + wide * (share - 0.5))
        return x + r * math.cos(a), z + up + r * math.sin(a)
    outer = [spot(radius, 0, i / steps, 1.36) for i in range(steps + 1)]
    (left, high), (right, _) = outer[0], outer[-1]
    half, deep = (right - left) / 2, 0.5 * (high - (z - radius))
    return outer + [((left + right) / 2 + half * math.cos(a), high - deep * math.sin(a)) for a in (math.pi * i / steps for i in range(1, steps))]


def star(radius, x=0, z=0):
    return [(x + r * math.sin(math.pi * i / 4), z + r * math.cos(math.pi * i / 4)) for i, r in enumerate((radius, 0.3 * radius) * 4)]


def arc(radius, high, steps=9):
    return [(-radius * math.cos(math.pi * i / steps), high * radius * math.sin(math.pi * i / steps)) for i in range(steps + 1)]


def strip(shape, width, at, radius, high, colour):
    """Half a barrel along x, its axis at the origin, with both ends."""
    line = arc(radius, high)
    a, b = at - width / 2, at + width / 2
    for (y, z), (v, w) in zip(line, line[1:]):
        shape.face([(a, y, z), (b, y, z), (b, v, w), (a, v, w)], colour)
    shape.face([(a, y, z) for y, z in line], colour)
    shape.face([(b, y, z) for y, z in reversed(line)], colour)


def rivet(shape, look, at):
    shape.lathe([(0.036, -0.01), (0.034, 0.012), (0.018, 0.026)], paint(look.bright), 6, at=at)


def body(shape, look):
    t, main, metal = WALL, paint(look.dark, 1.12), paint(look.metal)
    for x, y, w, d in ((0, -DEEP / 2 + t / 2, WIDE, t), (0, DEEP / 2 - t / 2, WIDE, t), (-WIDE / 2 + t / 2, 0, t, DEEP - 2 * t), (WIDE / 2 - t / 2, 0, t, DEEP - 2 * t)):
        shape.box((w, d, HIGH - 0.04), main, at=place((x, y, 0.02)))
    for i in range(1, 4):               # seams between the boards
        shape.box((WIDE + 0.004, DEEP + 0.004, 0.012), paint(look.dark, 0.45), at=place((0, 0, 0.02 + (HIGH - 0.04) * i / 4)))
    # A heap that glows from below: gold and embers, not one white sheet.
    shape.face([(x, y, HIGH - 0.14) for x, y in rectangle(WIDE - 2 * t, DEEP - 2 * t)], paint('#FF6A16', 0.2, True))
    for i in range(54):
        across, deep = (i * 0.618) % 1 - 0.5, (i * 0.382 + 0.13 * (i % 3)) % 1 - 0.5
        high = HIGH - 0.13 + 0.09 * (1 - 4 * across * across) * (1 - 4 * deep * deep)
        tone = paint(('#FFB23A', '#FF8A22', '#FFD27A')[i % 3], (0.34, 0.26, 0.4)[i % 3], True)
        shape.rock((0.085, 0.085, 0.04), tone, 0.1, at=place((across * (WIDE - 2 * t - 0.18), deep * (DEEP - 2 * t - 0.18), high), (18 * (i % 5 - 2), 14 * (i % 4 - 1.5), 40 * i)))
    for z, h in ((0, 0.09), (HIGH - 0.08, 0.08)):
        for k in (-1, 1):
            shape.box((WIDE + 0.05, t + 0.02, h), metal, 0.015, place((0, k * (DEEP / 2 - t / 2 + 0.02), z)))
            shape.box((t + 0.02, DEEP + 0.05, h), metal, 0.015, place((k * (WIDE / 2 - t / 2 + 0.02), 0, z)))
    for k in look.bands:
        for y in (-1, 1):
            shape.box((0.12, 0.06, HIGH), paint(look.metal, 0.95), 0.012, place((k * (WIDE - 0.1), y * (DEEP / 2 + 0.01), 0)))
    for x in (-1, 1):
        if 'studs' in look.extras:
            for z in (0.13, 0.42):
                shape.box((0.05, 0.03, 0.05), look.bright, 0.01, place((x * (WIDE - 0.1) / 2, -DEEP / 2 - 0.05, z)))
        if 'rings' in look.extras:      # to carry it by
            shape.box((0.04, 0.16, 0.07), metal, 0.01, place((x * (WIDE / 2 + 0.04), 0, 0.33)))
            shape.box((0.035, 0.24, 0.035), look.bright, 0.01, place((x * (WIDE / 2 + 0.075), 0, 0.2)))
            for y in (-0.1, 0.1):
                shape.box((0.035, 0.035, 0.16), look.bright, 0.01, place((x * (WIDE / 2 + 0.075), y, 0.21)))
        if 'corners' in look.extras:    # heavy feet of iron
            for y in (-1, 1):
                shape.box((0.2, 0.2, 0.2), paint(look.metal, 0.8), 0.02, place((x * (WIDE / 2 - 0.06), y * (DEEP / 2 - 0.06), 0)))
        if 'claws' in look.extras:
            for y in (-1, 1):
                shape.rock((0.1, 0.1, 0.075), metal, 0.08, at=place((x * (WIDE / 2 - 0.02), y * (DEEP / 2 - 0.01), 0.045)))
    if 'rivets' in look.extras:
        for x in [k * (WIDE - 0.1) for k in look.bands] + [-0.31, 0.31]:
            for z in (0.05, 0.2, 0.35, 0.52) if x in (0.6, -0.6, 0) else (0.05, 0.52):
                rivet(shape, look, place((x, -DEEP / 2 - 0.04, z), (90, 0, 0)))
        for y in (-0.24, 0, 0.24):
            for x in (-1, 1):
                for z in (0.05, 0.52):
                    rivet(shape, look, place((x * (WIDE / 2 + 0.025), y, z), (0, x * 90, 0)))
    if 'stars' in look.extras:
        for x, z, r in ((-0.36, 0.3, 0.065), (0.34, 0.24, 0.05), (0.14, 0.2, 0.034), (-0.15, 0.19, 0.034)):
            shape.sheet(star(r, x, z), 0.012, paint('#E9EEFF', 0.5, True), place((0, -DEEP / 2 - 0.006, 0)))
    if 'patch' in look.extras:          # somebody has mended it
        shape.box((0.5, 0.035, 0.13), '#A98E6C', 0.01, place((0.14, -DEEP / 2 - 0.025, 0.2), (0, -11, 0)))
        for x, z in ((-0.05, 0.28), (0.33, 0.21)):
            shape.box((0.03, 0.02, 0.03), 'iron', 0.005, place((x, -DEEP / 2 - 0.05, z)))


def lid(shape, look):
    """Built closed, with its axis over the middle of the chest."""
    strip(shape, WIDE, 0, DEEP / 2, look.arch, paint(look.main, 1.15))
    shape.face([(x, y, -0.002) for x, y in reversed(rectangle(WIDE - 0.06, DEEP - 0.06))], paint(look.inside, 0.9))
    for i in range(2, 8, 2):            # seams along the boards
        y, z = arc(DEEP / 2 + 0.002, look.arch)[i]
        shape.box((WIDE + 0.002, 0.014, 0.014), paint(look.main, 0.55), at=place((0, y, z - 0.009)))
    for k in look.bands:
        strip(shape, 0.12, k * (WIDE - 0.1), DEEP / 2 + 0.028, look.arch, paint(look.metal, 1.02))
    for k in (-1, 1):
        shape.box((WIDE + 0.05, 0.08, 0.075), paint(look.metal), 0.015, place((0, k * (DEEP / 2 - 0.015), 0)))
        shape.box((0.08, DEEP, 0.075), paint(look.metal), 0.015, place((k * (WIDE / 2 - 0.015), 0, 0)))
    if 'rivets' in look.extras:
        line = arc(DEEP / 2 + 0.028, look.arch)
        for (y, z), (v, w) in zip(line[:6], line[1:7]):
            for k in look.bands:
                rivet(shape, look, place((k * (WIDE - 0.1), (y + v) / 2, (z + w) / 2), (math.degrees(math.atan2(w - z, v - y)), 0, 0)))
    if 'moon' in look.extras:           # it rises over the lid
        top = DEEP / 2 * look.arch
        shape.box((0.5, 0.1, 0.05), paint(look.metal), 0.012, place((0, 0, top - 0.01)))
        shape.lathe([(0.07, 0), (0.04, 0.06)], look.bright, 6, at=place((0, 0, top + 0.03)))
        shape.sheet(crescent(0.18, 0, 0.03), 0.07, paint(look.bright), place((0, 0, top + 0.2), (0, 24, 0)))
    if 'stars' in look.extras:
        line = arc(DEEP / 2 + 0.004, look.arch)
        for x, i, r in ((-0.33, 2, 0.07), (0.3, 1, 0.06), (0.12, 2, 0.045), (-0.1, 3, 0.055), (0.36, 3, 0.05), (-0.38, 1, 0.04)):
            (y, z), (v, w) = line[i], line[i + 1]
            tilt = math.degrees(math.atan2(w - z, v - y))
            shape.sheet(star(r), 0.014, paint('#E9EEFF', 0.5, True), place((x, (y + v) / 2, (z + w) / 2), (tilt - 90, 0, 0)))
    if 'rope' in look.extras:           # instead of a lock that holds
        strip(shape, 0.045, -0.12, DEEP / 2 + 0.024, look.arch, '#C9AE7C')
        strip(shape, 0.045, -0.05, DEEP / 2 + 0.02, look.arch, '#B99A64')
    shape.sheet([(-0.14, 0.1), (-0.14, -0.09), (0, -0.21), (0.14, -0.09), (0.14, 0.1)], 0.05, paint(look.dark if look.seal == 'moon' else look.metal, 1.15), place((0, -DEEP / 2 - 0.05, 0.01)))
    if look.seal == 'keyhole':
        shape.sheet([(-0.025, 0.03), (0, 0.05), (0.025, 0.03), (0.012, 0), (0.024, -0.07), (-0.024, -0.07), (-0.012, 0)], 0.02, 'ink', place((0, -DEEP / 2 - 0.072, 0)))
    elif look.seal == 'moon':
        shape.sheet(crescent(0.1, 0, 0.01), 0.02, paint('#FFFFFF', 0.6, True), place((0, -DEEP / 2 - 0.084, 0)))
    else:
        # as flat as this, it isn't taken for a flame that sways
        shape.sheet(board.emblem(0.165, 0, -0.04), 0.008, paint('gold_light', 0.5, True), place((0, -DEEP / 2 - 0.08, 0)))
    for i, point in enumerate(shape.points):
        shape.points[i] = point + Vector((0, 0, HIGH))


def divide(mesh, longest=0.24):
    """Lamps light the corners of a face: long boards need some between their ends."""
    form = bmesh.new()
    form.from_mesh(mesh)
    for _ in range(2):
        bmesh.ops.subdivide_edges(form, edges=[e for e in form.edges if e.calc_length() > longest], cuts=1, use_grid_fill=True)
    form.to_mesh(mesh)
    form.free()


def parts(kind):
    made = []
    for name, build in (('body', body), ('lid', lid)):
        shape = Shape(seed=len(kind), uneven=0.05)
        build(shape, KINDS[kind])
        mesh = shape.mesh(f'{kind}.{name}', 0.2 if name == 'body' else 0)
        mesh.materials.append(board.painted())
        divide(mesh)
        thing = bpy.data.objects.new(name, mesh)
        bpy.context.scene.collection.objects.link(thing)
        made.append(thing)
    return made


# ---------------------------------------------------------------- moves: x left, y up, z forward, as for figures

ORDER = ['root', 'body', 'lid']
JOINTS = {'root': (None, (0, 0, 0)), 'body': ('root', (0, 0, 0)), 'lid': ('body', HINGE)}
OPEN = 106
REST = dict(up=0, size=1, squash=1, roll=0, pitch=0, lid=0)
HIDDEN = {**REST, 'up': 9, 'size': 0.001}


def ease_back(t, over=2.1):
    return 1 + (over + 1) * (t - 1) ** 3 + over * (t - 1) ** 2


def between(t, start, end):
    return min(1, max(0, (t - start) / (end - start)))


def hop(t, start, long):
    """0 to 1 and back to 0."""
    s = between(t, start, start + long)
    return 4 * s * (1 - s)


def fall(t):
    """It comes down in half a second, sits deep for a moment, and the lid claps."""
    if t < 0.5:
        s = t / 0.5
        return {**REST, 'up': 6.5 * (1 - s ** 3), 'squash': 1 + 0.08 * s, 'roll': 9 * (1 - s), 'pitch': -6 * (1 - s)}
    dip = math.exp(-(t - 0.5) * 9) * math.cos((t - 0.5) * 26)
    return {**REST, 'up': 0.17 * hop(t, 0.56, 0.2) + 0.03 * hop(t, 0.78, 0.1), 'squash': 1 - 0.16 * dip,
            'roll': 2.6 * hop(t, 0.56, 0.2) - 1.2 * hop(t, 0.78, 0.1), 'lid': 15 * hop(t, 0.54, 0.2) + 4 * hop(t, 0.78, 0.1)}


def rattle(t, side):
    """Something in there wants out: two knocks, the second one harder."""
    lift = 0.45 * hop(t, 0, 0.13) + hop(t, 0.15, 0.2)
    shake = math.sin(t * 52) * max(0, 1 - t / 0.5) * (t > 0)
    return {'up': 0.055 * lift, 'roll': side * 3.2 * lift + 0.9 * shake, 'lid': 7 * lift, 'squash': 1 + 0.03 * lift - 0.03 * hop(t, 0.35, 0.12)}


def idle(t):
    own = {**REST, 'squash': 1 + 0.008 * math.sin(t / 3 * 4 * math.pi)}
    for start, side in ((0.7, 1), (2.2, -1)):
        if start <= t < start + 0.55:
            own.update(rattle(t - start, side))
    return own


BURST = 0.62


def open_(t):
    """It gathers, trembling more and more, and springs open."""
    if t < BURST:
        s = t / BURST
        tremble = math.sin(t * 74) * s ** 1.5
        return {**REST, 'squash': 1 - 0.15 * math.sin(s * math.pi / 2) ** 2, 'roll': 2.4 * tremble, 'pitch': 0.9 * math.cos(t * 61) * s ** 1.5, 'lid': 5 * s * abs(tremble), 'up': 0.012 * abs(tremble)}
    s = t - BURST
    return {**REST, 'up': 0.24 * hop(s, 0, 0.3) + 0.03 * hop(s, 0.3, 0.12), 'squash': 1 + 0.17 * hop(s, 0, 0.24) - 0.1 * hop(s, 0.26, 0.2),
            'lid': 5 + (OPEN - 5) * ease_back(between(s, 0, 0.35)) + 5 * math.exp(-max(0, s - 0.35) * 7) * math.sin(max(0, s - 0.35) * 24), 'pitch': -4 * hop(s, 0, 0.3)}


def close(t):
    s = between(t, 0, 0.2)
    return {**REST, 'lid': OPEN * (1 - s ** 3), 'squash': 1 - 0.08 * hop(t, 0.19, 0.16)}


def hide(t):
    s = between(t, 0, 0.24)
    return {**REST, 'size': max(0.001, 1 + 0.1 * hop(t, 0, 0.12) - s ** 3), 'up': 0.25 * s ** 3}


class Move:
    def __init__(self, length, pose, events=(), loop=False):
        self.length, self.pose, self.events, self.loop = length, pose, events, loop

    def joints(self, t):
        p = self.pose(t)
        wide = p['size'] / math.sqrt(p['squash'])       # what it loses in height it gains in width
        turn = Quaternion((0, 0, 1), math.radians(p['roll'])) @ Quaternion((1, 0, 0), math.radians(p['pitch']))
        still = (Vector(), Quaternion(), Vector((1, 1, 1)))
        return {'root': (Vector((0, p['up'], 0)), turn, Vector((1, 1, 1))), 'body': (still[0], still[1], Vector((wide, p['size'] * p['squash'], wide))),
                'lid': (still[0], Quaternion((1, 0, 0), -math.radians(p['lid'])), still[2])}


MOVES = {
    'BeforeFall': Move(0.1, lambda t: HIDDEN),
    'Fall': Move(1.0, fall, [(0.5, 'Impact')]),
    'Idle': Move(3.0, idle, [(0.86, 'RattleRight'), (2.36, 'RattleLeft')], True),
    'Open': Move(1.3, open_, [(0.0, 'OpenStart'), (BURST, 'OpenImpact'), (BURST + 0.2, 'OpenItems')]),
    'Close': Move(0.36, close, [(0.0, 'Close')]),
    'Hide': Move(0.3, hide, [(0.1, 'Hide')]),
}


def rig():
    """Joints and clips, and a grain of a mesh, since a file without any is none."""
    root = bpy.data.objects.new('chest', bpy.data.armatures.new('chest'))
    bpy.context.scene.collection.objects.link(root)
    bpy.context.view_layer.objects.active = root
    bpy.ops.object.mode_set(mode='EDIT')
    for name in ORDER:
        parent, at = JOINTS[name]
        bone = root.data.edit_bones.new(name)
        bone.head, bone.tail = at, Vector(at) + Vector((0, 0, 0.1))
        bone.align_roll((0, -1, 0))
        bone.parent = root.data.edit_bones[parent] if parent else None
    bpy.ops.object.mode_set(mode='OBJECT')
    shape = Shape(uneven=0)
    shape.face([(0, 0, 0), (0.001, 0, 0), (0, 0.001, 0)], paint('ink'))
    mesh = shape.mesh('grain', 0)
    mesh.materials.append(board.painted())
    grain = bpy.data.objects.new('grain', mesh)
    bpy.context.scene.collection.objects.link(grain)
    grain.parent = root
    grain.vertex_groups.new(name='root').add(range(3), 1, 'REPLACE')
    grain.modifiers.new('skeleton', 'ARMATURE').object = root
    for name in ('body', 'lid'):
        spot = bpy.data.objects.new('Body' if name == 'body' else 'Lid', None)
        bpy.context.scene.collection.objects.link(spot)
        spot.parent, spot.parent_type, spot.parent_bone = root, 'BONE', name
        at = -Vector(JOINTS[name][1])       # both parts stand on the origin of the chest
        spot.location, spot.rotation_euler = Vector((at.x, at.z, -at.y)) - Vector((0, 0.1, 0)), (-math.pi / 2, 0, 0)
    clips = []
    for name, move in MOVES.items():
        moments = [move.joints(i / motion.RATE) for i in range(round(move.length * motion.RATE) + 1)]
        clips.append(figures.record(name, move, ORDER, moments))
    figures.play_all(root, clips)
    return root


def export(folder):
    os.makedirs(folder, exist_ok=True)
    for kind in KINDS:
        kit.reset()
        things = parts(kind)
        for thing in things:
            sky = {}        # the faces of a divided board share their corners
            for loop, seen in zip(thing.data.loops, kit.openness(thing.data)):
                sky.setdefault(loop.vertex_index, []).append(seen)
            for at, corner in enumerate(thing.data.color_attributes[0].data):
                r, g, b, lit = corner.color
                corner.color = (r, g, b, lit * max(0.02, sum(sky[at]) / len(sky[at])))
        kit.export(os.path.join(folder, kind + '.glb'), things)
    kit.reset()
    kit.export(os.path.join(folder, 'moves.glb'), [rig()], export_force_sampling=False, export_extras=True, export_frame_range=False)


def stand(kind, turn, angle, at=(0, 0, 0)):
    lower, upper = parts(kind)
    base = place(at, (0, 0, turn))
    lower.matrix_world = base
    upper.matrix_world = base @ place(HINGE, (-angle, 0, 0)) @ place([-h for h in HINGE])


def light():
    kit.reset()
    kit.sun(3.6, (52, 0, -38), '#FFE3BC')
    kit.sun(1.1, (70, 0, 120), '#FFB765')
    kit.sky('#7FA3BF', 0.75)
    bpy.context.scene.cycles.max_bounces = 2


def main():
    todo, path, *rest = sys.argv[sys.argv.index('--') + 1:]
    path = os.path.abspath(path)
    if todo == 'export':
        return export(path)
    if todo == 'icons':
        for kind in KINDS:
            light()
            stand(kind, -26, 0)
            kit.camera((0, -6.6, 2.5), (0, 0, 0.5), 15.2)
            file = os.path.join(path, f'chest-{kind}.png')
            kit.picture(file, 400, 400, 96, clear=True)
            kit.trim(file)
        return
    light()
    for i, kind in enumerate(KINDS):
        stand(kind, -22, 0, (1.9 * (i - 2), 0, 0))
        stand(kind, -12, OPEN, (1.9 * (i - 2), 2.2, 0.9))
    kit.camera((0, -16, 6.4), (0, 0.7, 0.9), 34)
    kit.picture(path, *(int(n) for n in rest), clear=True)


if __name__ == '__main__':
    main()
