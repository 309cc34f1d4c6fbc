#!/usr/bin/env python3
"""Makes struck palisades out of whole ones: some stakes are broken off, others lean, the rail hangs.

    tools/models/wear.py assets/Models/Board/palisade-*.glb      writes palisade-end-broken.glb beside palisade-end.glb
"""
import json, math, random, struct, sys


def parts(positions, indices):
    """The corners of each piece of wood: those that triangles or equal places tie together."""
    parent = list(range(len(positions)))

    def root(i):
        while parent[i] != i:
            parent[i] = parent[parent[i]]
            i = parent[i]
        return i

    first = {}
    for i, place in enumerate(positions):
        parent[root(i)] = root(first.setdefault(tuple(round(x, 4) for x in place), i))
    for a, b, c in zip(*[iter(indices)] * 3):
        parent[root(a)] = parent[root(b)] = root(c)
    found = {}
    for i in range(len(positions)):
        found.setdefault(root(i), []).append(i)
    return sorted(found.values())


def turned(v, axis, angle):
    a, b = [k for k in range(3) if k != axis]
    v = list(v)
    v[a], v[b] = (v[a] * math.cos(angle) - v[b] * math.sin(angle), v[a] * math.sin(angle) + v[b] * math.cos(angle))
    return v


def wear(path):
    data = bytearray(open(path, 'rb').read())
    length = struct.unpack_from('<I', data, 12)[0]
    file = json.loads(data[20:20 + length])
    binary = 28 + length
    mesh = file['meshes'][0]['primitives'][0]

    def at(accessor, size):
        accessor = file['accessors'][accessor]
        view = file['bufferViews'][accessor['bufferView']]
        start = binary + view.get('byteOffset', 0) + accessor.get('byteOffset', 0)
        return [start + i * size for i in range(accessor['count'])]

    places, normals = at(mesh['attributes']['POSITION'], 12), at(mesh['attributes']['NORMAL'], 12)
    positions = [struct.unpack_from('<3f', data, i) for i in places]
    indices = [struct.unpack_from('<H', data, i)[0] for i in at(mesh['indices'], 2)]
    chance = random.Random(path)
    for number, part in enumerate(parts(positions, indices)):
        low = [min(positions[i][k] for i in part) for k in range(3)]
        high = [max(positions[i][k] for i in part) for k in range(3)]
        is_stake = high[1] - low[1] > 0.4
        middle = [(a + b) / 2 for a, b in zip(low, high)]
        middle[1] = low[1]
        height = chance.uniform(0.3, 0.5) if is_stake and number % 3 == 1 else 1
        axis = 2 if is_stake or high[0] - low[0] > high[2] - low[2] else 0
        angle = math.radians(chance.choice([-1, 1]) * (chance.uniform(6, 20) if is_stake else 9))
        for i in part:
            off = [x - m for x, m in zip(positions[i], middle)]
            off[1] *= height
            struct.pack_into('<3f', data, places[i], *(m + x for m, x in zip(middle, turned(off, axis, angle))))
            normal = struct.unpack_from('<3f', data, normals[i])
            struct.pack_into('<3f', data, normals[i], *turned(normal, axis, angle))
    open(path.replace('.glb', '-broken.glb'), 'wb').write(data)


for path in sys.argv[1:]:
    if not path.endswith('-broken.glb'):
        wear(path)
