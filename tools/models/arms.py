"""What heroes hold: the weapons of equipment.py in the size and the grip of those of figures.py. What else they wear is in worn.py.

    blender -b -P arms.py -- DIR [NAME ...]     writes DIR/KnightWeaponRare1.glb and so on, and where the string of each bow is tied

Each is one mesh with its colours in the vertices, like the pieces of board.py.
"""
import bpy, math, os, re, sys
sys.path.insert(0, os.path.dirname(os.path.abspath(__file__)))
import board, equipment, kit
from equipment import (BOOKS, FLAMES, LOOKS, RARITIES, ROUND, Piece, add, blade, bow, burn, candle, crack, feather, gem, hoop, moon, moth, part, rays, saucer, sleeve,
                       splinters, stack, staff, star, sword, wing)
from figures import emblem, fire, volume
from mathutils import Matrix, Vector

@part
def inlay(p, high=0.26, off=0.058):
    """Bright along a dark shaft: it is seen before fire, too."""
    for x, y in ((1, 0), (-1, 0), (0, 1), (0, -1)):
        p.add(equipment.tube([(x * off * 0.82, y * off * 0.82, -0.5), (0.015 + x * off, y * off, -0.25), (-0.01 + x * off, y * off, 0.0), (x * off * 1.1, y * off * 1.1, high)], [0.02] * 4), 'trim')


# What a picture may show and a hand can't hold: broken bows still shoot, and arrows are those of their archer.
PIECES = {
    'KnightWeaponBroken1': [    # notched, its point gone
        sword([(0.17, 0.28), (0.16, 0.46), (0.1, 0.52, -0.06), (0.16, 0.58), (0.15, 0.7), (0.11, 0.74, 0.04), (0.15, 0.79), (0.13, 0.9), (0.07, 0.95, -0.05), (0.0, 1.03, -0.1)]),
        crack((0.02, 0, 0.62), 0.3)],
    'KnightWeaponLegendary1': [saucer((0, 0, 0.28), 0.2), sword([(0.05, 0.2), (0.05, 0.3)], 0.26)],
    'ArcherWeaponBroken1': [bow(), splinters((-0.2, 0, 0.28), 20, -40), splinters((-0.12, 0, -0.4), 160, -130), sleeve([(-0.2, 0.16), (-0.18, 0.28)], (0.1, 0.1), 'patch')],
    'ArcherWeaponBroken2': [bow(grip=False), sleeve([(-0.21, 0.08), (-0.21, 0.2)], (0.1, 0.1), 'patch'), sleeve([(-0.15, -0.32), (-0.08, -0.44)], (0.1, 0.1), 'patch')],
    'ArcherWeaponUncommon2': [bow('main')],
    'MageWeaponEpic2': [staff(), moth((0, 0, 0.46), 0.48)],
    'MageWeaponLegendary1': [staff(), inlay(), rays(0.36, range(-144, 145, 36), 0.24, 0.075), burn((0, 0, 0.4), 0.42)],
    'ArcherWeaponRare1': equipment.PIECES['ArcherWeaponRare1'][:-1],
}


# ---------------------------------------------------------------- armour: a piece for the left shoulder
# None is blue or red: those are the colours of the sides.

@part
def cap(p, colour='main', rim='trim', r=0.112, at=(0.065, 0, -0.005)):
    p.add(stack(ROUND, [(r * 1.02, -0.065), (r * 1.05, -0.03), (0.86 * r, 0.035), (0.4 * r, 0.075), (0, 0.08)]), colour, at, (0, 28, 0))
    p.add(hoop(ROUND, [(r * 0.98, -0.08), (r * 1.12, -0.072), (r * 1.12, -0.035), (r * 0.98, -0.03)]), rim, at, (0, 28, 0))


@part
def lame(p, colour='main', rim='trim'):
    """Below the shoulder plates of every knight, which show whose he is."""
    p.add(hoop(ROUND, [(0.13, -0.115), (0.172, -0.1), (0.155, -0.03), (0.13, -0.03)]), colour, (0.055, 0, -0.005), (0, 24, 0))
    p.add(hoop(ROUND, [(0.15, -0.125), (0.182, -0.112), (0.178, -0.086), (0.15, -0.086)]), rim, (0.055, 0, -0.005), (0, 24, 0))


SHOULDERS = {
    'KnightChestUncommon1': [lame(rim='dark')],
    'KnightChestRare1': [lame(), add(blade([(0.03, 0), (0.034, 0.03), (0, 0.12)], 0.05), 'trim', (0.11, 0, 0.07), (0, 30, 0))],
    'KnightChestEpic1': [lame(), wing((0.09, 0.01, 0.06), 0.24, 52, 3, 24), gem((0.1, 0, 0.085), 0.04)],
    'KnightChestLegendary1': [lame('coal_dark'), saucer((0.1, 0, 0.1), 0.05), burn((0.1, 0, 0.11), 0.15)],
    'ArcherChestUncommon1': [cap(rim='second')],
    'ArcherChestRare1': [cap(rim='second'), feather((0.1, 0, 0.04), 0.2, 48)],
    'ArcherChestEpic1': [cap(), *[feather((0.09, 0, 0.03), 0.24 - 0.03 * i, 28 + 32 * i) for i in range(3)]],
    'ArcherChestLegendary1': [cap(), *[feather((0.09, 0, 0.03), 0.27 - 0.03 * i, 22 + 32 * i) for i in range(3)]],
    'MageChestUncommon1': [cap('#6E5468', '#4C3A4C')],
    'MageChestRare1': [cap('#6A4468'), add(star(0.07, depth=0.05), 'trim', (0.12, 0, 0.1), (0, 24, 0))],
    'MageChestEpic1': [cap('#57355E'), add(moon(0.085, 0.05), 'trim', (0.12, 0, 0.12), (0, -60, 0)), gem((0.12, 0, 0.13), 0.035)],
    'MageChestLegendary1': [cap(), burn((0.1, 0, 0.06), 0.17)],
    'ClericChestUncommon1': [cap(rim='dark')],
    'ClericChestRare1': [cap(), add(emblem(0.11, 0.06), 'trim', (0.12, 0, 0.09), (0, 24, 0))],
    'ClericChestEpic1': [cap(), saucer((0.1, 0, 0.085), 0.045), candle((0.1, 0, 0.09), 0.13, 0.034)],
    'ClericChestLegendary1': [cap(), saucer((0.1, 0, 0.085), 0.045), candle((0.1, 0, 0.09), 0.07, 0.034, 0.13)],
}


def stretched(z):
    """Staves are short in their pictures, so that one sees their heads."""
    return -0.5 + (z + 0.5) * 1.36 if z < 0.15 else 0.384 + (z - 0.15) * 0.56


def askew(x, y, z):
    """Swords show their width from the front and from the side."""
    return 0.64 * x + 0.77 * y, -0.77 * x + 0.64 * y, z


HOLDS = {   # from the picture's axes to those of the hand: an edge looks forward, a string towards its archer
    'Knight': lambda p: askew(0.6 * p.x, 0.62 * p.y, 0.74 * (p.z - 0.11)),
    'Archer': lambda p: (-0.7 * p.y, 0.46 * (p.x + 0.2) - 0.03, 0.68 * p.z),
    'Mage': lambda p: (0.48 * p.x, 0.48 * p.y, stretched(p.z)),
    'Cleric': lambda p: (0.5 * p.x, 0.5 * p.y, 0.52 * p.z + 0.06),
    'book': lambda p: (0.32 * p.x, 0.32 * p.y - 0.075, 0.32 * (p.z - 0.5)),
}
BRIGHT = ('rust', 'iron', 'steel', 'bright', 'moon')      # pictures have a window for metal to mirror


def flame(shape, at, size):
    corners, faces = fire(size)
    tones = [board.paint(colour, light, True) for colour, light in (('#FFF3B0', 0.5), ('#FFDB5A', 0.5), ('#FF9A24', 0.42))]
    for f in faces if volume((corners, faces)) > 0 else [f[::-1] for f in faces]:
        shape.face([Vector(corners[i]) + at for i in f], [tones[0 if corners[i][2] < 0.4 * size else 1 if corners[i][2] < size else 2] for i in f])
    shape.glows.append((at + Vector((0, 0, 0.6 * size)), 1.6 * size, '#FF9A2E'))


class Held(Piece):
    """Gathers what a piece is made of for the game instead of a picture."""

    def __init__(self, look, hold):
        self.hold, self.shape, self.string = hold, board.Shape(uneven=0.03), None
        super().__init__(Matrix(), look)

    turn = property(lambda self: Matrix(), lambda self, _: None)      # pictures turn it

    def put(self, shape, colour, where, edge, glow):
        local = [where @ Vector(v) for v in shape[0]]
        self.faces += [[len(self.vertices) + i for i in f] for f in shape[1]]
        self.vertices += local
        held = [Vector(self.hold(v)) for v in local]
        if self.hold is HOLDS['Archer'] and len(local) == 8 and max(v.z for v in local) - min(v.z for v in local) > 1.1:     # the string bends: the game draws it
            self.string = max(held, key=lambda v: v.z), self.look.get(colour, colour)
            return
        faces = [f[::-1] for f in shape[1]] if volume((held, shape[1])) < 0 else shape[1]
        name = self.look.get(colour, colour)
        said = board.paint(name, 0.42 if name in FLAMES else 0.24, True) if glow > 0.1 else board.paint(name, 1.2 if name in BRIGHT else 1.05)
        for f in faces:
            self.shape.face([held[i] for i in f], said)

    def burn(self, at, size):
        at, size = Vector(self.hold(self.base @ Vector(at))), 0.55 * size * self.base.median_scale
        flame(self.shape, at, size)

    def shine(self, at, radius, colour, watt, behind=0.0):
        colour = self.look.get(colour, colour)
        self.shape.glows.append((Vector(self.hold(Vector(at))), 0.4 * radius, colour))


def firebrand(shape):
    """Steel along its ridge, fire at its edges."""
    rows = [(0.04, 0.13, 0), (0.105, 0.2, 0.015), (0.085, 0.28, -0.018), (0.11, 0.38, -0.022), (0.088, 0.48, 0.016), (0.084, 0.58, 0.026), (0.055, 0.7, -0.016), (0, 0.88, 0.0)]
    for i, ((w, z, s), (v, y, t)) in enumerate(zip(rows, rows[1:])):
        low, high = ([(0, -r + d, h), (0.032 * min(1, r / 0.05), d, h), (0, r + d, h), (-0.032 * min(1, r / 0.05), d, h)] for r, h, d in ((w, z, s), (v, y, t)))
        heart = [board.paint('#C9D6E4' if k < 6 else '#FFC23E', 0.34, True) for k in (i, i + 1)]
        rim = board.paint('#FF6A10', 0.42, True)
        for k in range(4):
            j = (k + 1) % 4
            colours = [(rim, heart[0])[k % 2], (rim, heart[0])[j % 2], (rim, heart[1])[j % 2], (rim, heart[1])[k % 2]]
            corners = [Vector(askew(y, x, z)) for x, y, z in (low[k], low[j], high[j], high[k])]
            if v == 0:
                corners, colours = corners[:3], colours[:3]
            shape.face(corners, colours)
    shape.glows += [((0, 0, z), r, '#FF9A2E') for z, r in ((0.2, 0.24), (0.42, 0.26), (0.62, 0.18))]


def made(name):
    who, rarity = re.fullmatch('(Knight|Archer|Mage|Cleric)Weapon([A-Z][a-z]+).', name).groups()
    piece = Held({**RARITIES[rarity], **LOOKS[who + rarity]}, HOLDS['book' if name in BOOKS else who])
    piece.has(*(PIECES.get(name) or equipment.PIECES[name]))
    if name == 'KnightWeaponLegendary1':
        firebrand(piece.shape)
    return piece


def export(folder, names):
    os.makedirs(folder, exist_ok=True)
    for name in names or [n for n in equipment.PIECES if 'Weapon' in n]:
        kit.reset()
        piece = made(name)
        mesh = piece.shape.mesh(name, foot=0)
        mesh.materials.append(board.painted())
        colours = mesh.color_attributes[0].data
        for loop, seen in zip(mesh.loops, kit.openness(mesh, reach=0.6)):
            r, g, b, lit = colours[loop.vertex_index].color
            colours[loop.vertex_index].color = (r, g, b, lit * (0.5 + 0.5 * seen))
        thing = bpy.data.objects.new('bow' if piece.string else name, mesh)
        bpy.context.scene.collection.objects.link(thing)
        for at, size, colour in piece.shape.glows:
            mark = bpy.data.objects.new('glow-' + colour.strip('#'), None)
            mark.parent, mark.location, mark.scale = thing, at, (min(0.33, size),) * 3
            bpy.context.scene.collection.objects.link(mark)
        kit.export(os.path.join(folder, name + '.glb'), [thing], export_animations=False)
        mesh.calc_loop_triangles()
        print(name, len(mesh.loop_triangles), *['string %.3f %.3f %s' % (piece.string[0].z, -piece.string[0].y, piece.string[1])] if piece.string else [])


if __name__ == '__main__':
    folder, *names = sys.argv[sys.argv.index('--') + 1:]
    export(os.path.abspath(folder), names)
