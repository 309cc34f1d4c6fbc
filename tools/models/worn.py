"""What heroes wear from the neck to the feet, as it is seen on them.

    blender -b -P worn.py -- DIR [NAME ...]     writes DIR/KnightChestRare1.glb and so on

A file has a mesh for each joint that its thing hangs on, named like it. Broken things are what everybody wears already: they have none.
Helmets are never seen: by his own hat one knows who somebody is, on his card as on the board.
Nothing is blue or red: those are the colours of the sides.
"""
import bpy, math, os, re, sys
sys.path.insert(0, os.path.dirname(os.path.abspath(__file__)))
import board, figures, kit
from arms import BRIGHT, SHOULDERS, Held, flame
from equipment import FLAMES, LOOKS, MIRROR, RARITIES, add, feather, gem, leaf, moon, moved, part, place, star, wing
from figures import volume
from mathutils import Vector
from solids import emblem, loft, plate, tube

COLOURS = {
    'KnightUncommon': dict(main='#8F9BA4', trim='#5D4634', second='#7A4A2C'),
    'KnightRare': dict(main='#C3CEDA', trim='gold', second='#E8DCC0'),
    'KnightEpic': dict(main='#D3D8EC', trim='gold', second='#6A3BAA', gem='#E878FF'),
    'KnightLegendary': dict(main='#6E5C6C', trim='sun', second='#4A3D50'),
    'ArcherUncommon': dict(main='#A5683A', dark='#5A361E', second='#D0A468', tip='#E0B060'),
    'ArcherRare': dict(main='#3F8350', dark='#5A361E', second='gold', tip='gold'),
    'ArcherEpic': dict(main='#1E8C78', dark='#3E2818', second='gold'),
    'ArcherLegendary': dict(main='#3E6E5E', dark='#4A3528', second='sun'),
    'MageUncommon': dict(main='#7C6078', dark='#4C3A4C', second='#A98BA0', trim='#4C3A4C'),
    'MageRare': dict(main='#7A4A86', dark='#4E2F58', second='#B98AC4', trim='gold'),
    'MageEpic': dict(main='#4A2F66', dark='#2E1C42', second='#2FA6A0', trim='gold'),
    'MageLegendary': dict(main='#5A4074', dark='#3E2C52', second='#E0862A', trim='sun'),
    'ClericUncommon': dict(main='#DCCDA9', second='#8A6A4A', trim='#8A5230'),
    'ClericRare': dict(main='#EADFC0', second='#B98A3A', trim='gold'),
    'ClericEpic': dict(main='#F2ECDC', second='#9C3A76', trim='gold'),
    'ClericLegendary': dict(main='#F0E0B6', second='#D9862A', trim='sun'),
}


class Worn(Held):
    """Gathers a mesh for each joint, in the space of a figure at rest."""

    def __init__(self, look):
        self.shapes, self.bone = {}, 'root'
        super().__init__(look, lambda p: p)

    shape = property(lambda self: self.shapes.setdefault(self.bone, board.Shape(uneven=0.03)), lambda self, _: None)

    def put(self, shape, colour, where, edge, glow):
        """A colour may depend on the place: a collar is another one at its rim."""
        points = [where @ Vector(v) for v in shape[0]]
        self.faces += [[len(self.vertices) + i for i in f] for f in shape[1]]
        self.vertices += points
        inwards = not callable(colour) and volume((points, shape[1])) < 0
        for face in shape[1]:
            name = colour(sum((Vector(shape[0][i]) for i in face), Vector()) / len(face)) if callable(colour) else colour
            name = self.look.get(name, name)
            said = board.paint(name, 0.42 if name in FLAMES else 0.24, True) if glow > 0.1 else board.paint(name, 1.2 if name in BRIGHT else 1.05)
            self.shape.face([points[i] for i in (face[::-1] if inwards else face)], said)

    def burn(self, at, size):
        flame(self.shape, self.base @ Vector(at), 0.55 * size * abs(self.base.median_scale))


@part
def on(p, bone, *parts):
    """Hangs parts on a joint; on a left one also their mirror image on the right."""
    p.bone = bone
    p.has(*parts)
    if bone.endswith('.L'):
        p.bone = bone.replace('.L', '.R')
        p.has(moved(MIRROR, *parts))


# ---------------------------------------------------------------- knights

BREAST = [(0.168, 0.146, 0.490), (0.208, 0.190, 0.585), (0.218, 0.192, 0.680), (0.178, 0.154, 0.785), (0.125, 0.115, 0.832)]


@part
def breastplate(p):
    p.add(loft(BREAST), 'main')
    p.add(loft([(0.172, 0.150, 0.478), (0.186, 0.164, 0.486), (0.194, 0.174, 0.520), (0.180, 0.158, 0.526)]), 'trim')
    p.add(plate([(-0.014, 0.53), (0.014, 0.53), (0.020, 0.68), (0.012, 0.78), (-0.012, 0.78), (-0.020, 0.68)], 0.03), 'trim', (0, -0.186, 0))


def badge(shape, colour='trim', at=(0, -0.206, 0.665), glow=0.0):
    return add(shape, colour, at, (-4, 0, 0), glow=glow)


@part
def tassets(p, edge='trim'):
    """Plates over the hips, beside the cloth that shows whose he is."""
    for x in (1, -1):
        for turn, far, y in ((16, 0.128, -0.166), (70, 0.205, -0.02)):
            p.add(plate([(-0.062, 0), (0.062, 0), (0.078, -0.125), (0.040, -0.168), (-0.040, -0.168), (-0.078, -0.125)], 0.030, rim=0.92), 'main', (x * far, y, 0.435), (-15, 0, x * turn))
            p.add(plate([(-0.082, -0.118), (0.082, -0.118), (0.044, -0.176), (-0.044, -0.176)], 0.042), edge, (x * far, y, 0.435), (-15, 0, x * turn))


@part
def greave(p, low=0.105, high=0.225):
    p.add(loft([(0.066, 0.070, low), (0.084, 0.088, low + 0.03), (0.080, 0.084, high)], cut=0.55), 'main', (0.088, -0.004, 0))
    p.add(loft([(0.064, 0.05, -0.03), (0.078, 0.07, 0.0), (0.060, 0.05, 0.035)], cut=0.5), 'trim', (0.088, -0.040, 0.185))


@part
def boot(p, cuff='trim', tall=0.125, wide=1.0, sole='dark'):
    p.add(loft([(0.070, 0.100, 0.0, 0, -0.034), (0.082, 0.116, 0.010, 0, -0.036), (0.082, 0.116, 0.030, 0, -0.036)], cut=0.6), sole, (0.088, 0, 0))
    p.add(loft([(0.078, 0.112, 0.022, 0, -0.035), (0.080, 0.110, 0.075, 0, -0.030), (0.066, 0.076, 0.118, 0, -0.006), (0.068, 0.074, tall)], cut=0.6), 'main', (0.088, 0, 0))
    if cuff:
        p.add(loft([(0.070 * wide, tall - 0.012), (0.088 * wide, tall), (0.086 * wide, tall + 0.030), (0.070 * wide, tall + 0.036)], cut=0.6), cuff, (0.088, 0, 0))


# ---------------------------------------------------------------- archers

@part
def collar(p):
    """The rim of the short cape, which keeps the colour of the side."""
    p.add(loft([(0.238, 0.200, 0.556), (0.262, 0.224, 0.562), (0.256, 0.218, 0.606), (0.236, 0.198, 0.616)]), 'main')
    p.add(loft([(0.242, 0.204, 0.600), (0.256, 0.218, 0.606), (0.248, 0.210, 0.626), (0.230, 0.194, 0.632)]), 'second')
    p.add(loft([(0.164, 0.140, 0.470), (0.184, 0.156, 0.56)]), 'dark')


@part
def fringe(p, size, z=0.60, r=0.245):
    for turn in range(-60, 61, 24):
        a = math.radians(turn)
        p.add(leaf(size, 0.34), 'feather' if turn % 48 else 'tip', (r * math.sin(a), -r * 0.86 * math.cos(a), z), (170, 0, turn), glow=1.0 if p.look['feather'] == FLAMES[0] else 0.0)


@part
def kilt(p, edge='second'):
    p.add(loft([(0.226, 0.192, 0.228), (0.230, 0.196, 0.234), (0.172, 0.146, 0.425)]), 'main')
    p.add(loft([(0.230, 0.196, 0.222), (0.238, 0.204, 0.228), (0.232, 0.198, 0.262), (0.222, 0.188, 0.268)]), edge)


# ---------------------------------------------------------------- mages

@part
def shawl(p):
    """A standing collar, and a panel down the front of the coat."""
    p.add(loft([(0.150, 0.135, 0.785), (0.205, 0.185, 0.800, 0, 0.01), (0.232, 0.210, 0.880, 0, 0.03), (0.214, 0.192, 0.884, 0, 0.03), (0.150, 0.135, 0.80)]), lambda c: 'second' if c.z > 0.86 else 'main')
    p.add(plate([(-0.060, 0.50), (0.060, 0.50), (0.085, 0.76), (-0.085, 0.76)], 0.03), 'main', (0, -0.160, 0), (-2, 0, 0))
    p.add(plate([(-0.072, 0.49), (0.072, 0.49), (0.098, 0.765), (-0.098, 0.765)], 0.02), 'trim', (0, -0.154, 0), (-2, 0, 0))


@part
def hem(p):
    """The foot of a robe, where the ground soils it first."""
    p.add(loft([(0.242, 0.224, 0.070), (0.252, 0.234, 0.080), (0.236, 0.220, 0.175)]), 'main')
    p.add(loft([(0.242, 0.224, 0.066), (0.260, 0.242, 0.072), (0.256, 0.238, 0.098), (0.244, 0.226, 0.104)]), 'trim')
    p.add(loft([(0.226, 0.210, 0.165), (0.244, 0.228, 0.172), (0.238, 0.222, 0.192), (0.222, 0.206, 0.198)]), 'trim')


SASH = add(loft([(0.174, 0.152, 0.428), (0.186, 0.164, 0.436), (0.186, 0.164, 0.498), (0.172, 0.150, 0.506)]), 'second')
SLIPPER = add(tube([(0.088, -0.13, 0.040), (0.088, -0.18, 0.045), (0.088, -0.212, 0.085), (0.088, -0.200, 0.128), (0.088, -0.165, 0.136)], [0.045, 0.036, 0.028, 0.022, 0.0]), 'main')


# ---------------------------------------------------------------- clerics

@part
def stole(p):
    for x in (1, -1):
        p.add(plate([(x * 0.030, 0.0), (x * 0.090, 0.0), (x * 0.080, 0.255), (x * 0.050, 0.255)], 0.030), 'second', (0, -0.208, 0.535), (-16, 0, 0))
        p.add(plate([(x * 0.024, 0.0), (x * 0.096, 0.0), (x * 0.094, 0.035), (x * 0.026, 0.035)], 0.042), 'trim', (0, -0.208, 0.530), (-16, 0, 0))
    p.add(loft([(0.222, 0.186, 0.622), (0.238, 0.202, 0.628), (0.234, 0.198, 0.654), (0.220, 0.184, 0.660)]), 'trim')


APRON = add(plate([(-0.070, 0.34), (0.070, 0.34), (0.094, 0.0), (0, -0.03), (-0.094, 0.0)], 0.03), 'second', (0, -0.236, 0.135), (-9.5, 0, 0))
FLEECE = add(loft([(0.070, 0.100), (0.102, 0.112), (0.108, 0.140), (0.092, 0.166), (0.060, 0.172)], cut=0.6), 'wool', (0.088, 0, 0))


def shoulders(name):
    return on('arm.L', moved(place(figures.SHOULDER), *SHOULDERS[name]))


AMULET = (0, -0.182, 0.70)
PIECES = {
    'KnightChestUncommon1': [on('chest', breastplate()), shoulders('KnightChestUncommon1')],
    'KnightChestRare1': [on('chest', breastplate(), badge(emblem(0.15, 0.04))), shoulders('KnightChestRare1')],
    'KnightChestEpic1': [on('chest', breastplate(), badge(star(0.085, 0.5, 4, 0.05)), gem((0, -0.235, 0.665), 0.034)), shoulders('KnightChestEpic1')],
    'KnightChestLegendary1': [on('chest', breastplate(), badge(emblem(0.16, 0.05), FLAMES[1], glow=1.0)), shoulders('KnightChestLegendary1')],
    'KnightLegsUncommon1': [on('hips', tassets()), on('shin.L', greave())],
    'KnightLegsRare1': [on('hips', tassets()), on('shin.L', greave())],
    'KnightLegsEpic1': [on('hips', tassets(), gem((0, -0.180, 0.46), 0.034)), on('shin.L', greave(), wing((0.16, -0.01, 0.19), 0.11, 50, 3, 24))],
    'KnightLegsLegendary1': [on('hips', tassets()), on('shin.L', greave(), moved(place((0.088, -0.085, 0.19)), add(emblem(0.07, 0.03), FLAMES[1], glow=1.0)))],
    'KnightFeetUncommon1': [on('foot.L', boot('trim'))],
    'KnightFeetRare1': [on('foot.L', boot('trim'), add(plate([(-0.02, 0), (0.02, 0), (0.014, 0.09), (-0.014, 0.09)], 0.02), 'trim', (0.088, -0.125, 0.055), (-62, 0, 0)))],
    'KnightFeetEpic1': [on('foot.L', boot('trim'), wing((0.150, 0.02, 0.12), 0.14, 42, 3, 24, 40))],
    'KnightFeetLegendary1': [on('foot.L', boot('trim'), add(plate([(-0.026, 0), (0.026, 0), (0.014, 0.10), (-0.014, 0.10)], 0.02), FLAMES[1], (0.088, -0.128, 0.052), (-62, 0, 0), glow=1.0))],

    'ArcherChestUncommon1': [on('chest', collar()), shoulders('ArcherChestUncommon1')],
    'ArcherChestRare1': [on('chest', collar(), badge(emblem(0.10, 0.04), 'second', (0, -0.215, 0.665))), shoulders('ArcherChestRare1')],
    'ArcherChestEpic1': [on('chest', collar(), fringe(0.13)), shoulders('ArcherChestEpic1')],
    'ArcherChestLegendary1': [on('chest', collar(), fringe(0.13)), shoulders('ArcherChestLegendary1')],
    'ArcherLegsUncommon1': [on('hips', kilt()), on('shin.L', greave())],
    'ArcherLegsRare1': [on('hips', kilt()), on('shin.L', greave())],
    'ArcherLegsEpic1': [on('hips', kilt(), fringe(0.12, 0.42, 0.185)), on('shin.L', greave())],
    'ArcherLegsLegendary1': [on('hips', kilt(), fringe(0.12, 0.42, 0.185)), on('shin.L', greave())],
    'ArcherFeetUncommon1': [on('foot.L', boot('second', wide=1.1))],
    'ArcherFeetRare1': [on('foot.L', boot('second', wide=1.1), feather((0.165, 0.01, 0.13), 0.15, 30))],
    'ArcherFeetEpic1': [on('foot.L', boot('second', wide=1.1), feather((0.165, 0.01, 0.13), 0.17, 24), feather((0.165, 0.03, 0.12), 0.15, 58))],
    'ArcherFeetLegendary1': [on('foot.L', boot('second', wide=1.1), feather((0.165, 0.01, 0.13), 0.17, 24), feather((0.165, 0.03, 0.12), 0.15, 58))],

    'MageChestUncommon1': [on('chest', shawl()), shoulders('MageChestUncommon1')],
    'MageChestRare1': [on('chest', shawl(), badge(star(0.060, depth=0.04), 'trim', AMULET)), shoulders('MageChestRare1')],
    'MageChestEpic1': [on('chest', shawl(), badge(moon(0.065, 0.04), 'trim', AMULET), gem((0.01, -0.200, 0.70), 0.028)), shoulders('MageChestEpic1')],
    'MageChestLegendary1': [on('chest', shawl(), badge(star(0.070, 0.55, 8, 0.04), FLAMES[1], AMULET, 1.0)), shoulders('MageChestLegendary1')],
    'MageLegsUncommon1': [on('hips', hem(), SASH)],
    'MageLegsRare1': [on('hips', hem(), SASH, add(star(0.050, depth=0.04), 'trim', (0, -0.170, 0.467)))],
    'MageLegsEpic1': [on('hips', hem(), SASH, gem((0, -0.175, 0.467), 0.034))],
    'MageLegsLegendary1': [on('hips', hem(), SASH, *[add(star(0.045, 0.55, 8, 0.03), FLAMES[1], (x, -0.240, 0.135), (-8, 0, 0), glow=1.0) for x in (-0.11, 0.0, 0.11)])],
    'MageFeetUncommon1': [on('foot.L', boot(None), SLIPPER)],
    'MageFeetRare1': [on('foot.L', boot(None), SLIPPER, add(loft([(0, -0.026), (0.026, 0), (0, 0.026)], sides=6), 'trim', (0.088, -0.165, 0.150)))],
    'MageFeetEpic1': [on('foot.L', boot(None), SLIPPER, gem((0.088, -0.165, 0.155), 0.026))],
    'MageFeetLegendary1': [on('foot.L', boot(None), SLIPPER, lambda p: p.burn((0.088, -0.165, 0.145), 0.10))],

    'ClericChestUncommon1': [on('chest', stole()), shoulders('ClericChestUncommon1')],
    'ClericChestRare1': [on('chest', stole(), badge(emblem(0.10, 0.04), 'trim', (0, -0.195, 0.70))), shoulders('ClericChestRare1')],
    'ClericChestEpic1': [on('chest', stole(), gem((0, -0.190, 0.70), 0.036)), shoulders('ClericChestEpic1')],
    'ClericChestLegendary1': [on('chest', stole(), badge(emblem(0.11, 0.04), FLAMES[1], (0, -0.195, 0.70), 1.0)), shoulders('ClericChestLegendary1')],
    'ClericLegsUncommon1': [on('hips', hem(), APRON)],
    'ClericLegsRare1': [on('hips', hem(), APRON, add(emblem(0.11, 0.03), 'trim', (0, -0.240, 0.245), (-9.5, 0, 0)))],
    'ClericLegsEpic1': [on('hips', hem(), APRON, SASH, gem((0, -0.175, 0.467), 0.034))],
    'ClericLegsLegendary1': [on('hips', hem(), APRON, SASH, add(emblem(0.12, 0.03), FLAMES[1], (0, -0.240, 0.245), (-9.5, 0, 0), glow=1.0))],
    'ClericFeetUncommon1': [on('foot.L', boot(None), FLEECE)],
    'ClericFeetRare1': [on('foot.L', boot(None), FLEECE, add(loft([(0.086, 0.090), (0.092, 0.098), (0.086, 0.106)], cut=0.6), 'trim', (0.088, 0, 0)))],
    'ClericFeetEpic1': [on('foot.L', boot(None), FLEECE, gem((0.088, -0.125, 0.085), 0.026))],
    'ClericFeetLegendary1': [on('foot.L', boot(None), FLEECE, lambda p: p.burn((0.088, -0.115, 0.085), 0.11))],
}


def drop_hidden(who, shapes):
    """What lies inside the body or inside itself is never seen."""
    body = figures.dressed_as(who, 0)
    kept = [i for i, f in enumerate(body.faces) if body.bones[f[0]] not in ('head', 'tail', 'flame')]     # no two have the same
    body.faces, body.slots = [body.faces[i] for i in kept], [body.slots[i] for i in kept]
    for bone, shape in shapes.items():
        start = len(body.vertices)
        body.vertices += [tuple(v) for v in shape.points]
        body.bones += [bone] * len(shape.points)
        body.faces += [[start + i for i in f] for f in shape.faces]
        body.slots += [(bone, i) for i in range(len(shape.faces))]
    body.drop_hidden()
    seen = {slot for slot in body.slots if isinstance(slot, tuple)}
    for bone, shape in shapes.items():
        shape.faces = [f for i, f in enumerate(shape.faces) if (bone, i) in seen]


def export(folder, names):
    os.makedirs(folder, exist_ok=True)
    for name in names or PIECES:
        kit.reset()
        who, rarity = re.fullmatch('(Knight|Archer|Mage|Cleric)(?:Chest|Legs|Feet)([A-Z][a-z]+).', name).groups()
        piece = Worn({**RARITIES[rarity], **LOOKS[who + rarity], **COLOURS[who + rarity]})
        piece.has(*PIECES[name])
        drop_hidden(who.lower(), piece.shapes)
        things, count = [], 0
        for bone, shape in piece.shapes.items():
            if not shape.faces:
                continue
            mesh = shape.mesh(bone, foot=0)
            mesh.materials.append(board.painted())
            colours = mesh.color_attributes[0].data
            for loop, seen in zip(mesh.loops, kit.openness(mesh, reach=0.6)):
                r, g, b, lit = colours[loop.vertex_index].color
                colours[loop.vertex_index].color = (r, g, b, lit * (0.5 + 0.5 * seen))
            thing = bpy.data.objects.new(bone, mesh)
            bpy.context.scene.collection.objects.link(thing)
            things.append(thing)
            mesh.calc_loop_triangles()
            count += len(mesh.loop_triangles)
        kit.export(os.path.join(folder, name + '.glb'), things, export_animations=False)
        print(name, count)


if __name__ == '__main__':
    folder, *names = sys.argv[sys.argv.index('--') + 1:]
    export(os.path.abspath(folder), names)
