#!/usr/bin/env python3
"""Draws what lies over the panels of a screen: grains in black and white that hardly cover, to be laid side by side.
    tools/models/materials.py assets/Textures"""
import struct
import sys
import zlib

import numpy as np

SIZE = 512
chance = np.random.default_rng(7)


def noise(across, down, power=1.0):
    """Noise that goes on at the other side; its spots are so many pixels wide and high."""
    x = np.fft.fftfreq(SIZE)[None, :] * across
    y = np.fft.fftfreq(SIZE)[:, None] * down
    wave = np.fft.fft2(chance.normal(size=(SIZE, SIZE))) * np.exp(-((x * x + y * y) ** power) * 6)
    spots = np.real(np.fft.ifft2(wave))
    return spots / spots.std()


def relief(heights):
    """As if light fell on it from above."""
    slope = heights - np.roll(heights, 2, axis=0)
    return slope / slope.std()


def wood():
    """Upright planks: each of its own tone, with fine rings that part around few knots."""
    y, x = np.mgrid[0:SIZE, 0:SIZE].astype(float)
    plank = SIZE // 4
    own = x % plank
    bend = 5 * noise(400, 260)
    rings = own + np.select([x < plank, x < 2 * plank, x < 3 * plank], [0.0, 31.0, 67.0], 101.0) + bend
    knots = np.zeros((SIZE, SIZE))
    for left, top in ((40, 120), (166, 380), (345, 60), (470, 300)):
        down = (y - top + SIZE / 2) % SIZE - SIZE / 2
        across = x - left
        near = np.exp(-((across / 16) ** 2) - (down / 46) ** 2)
        rings += np.sign(across) * 12 * np.exp(-np.abs(across) / 22 - (down / 46) ** 2) * (1 - np.exp(-((across / 5) ** 2)))
        far = np.hypot(across, down / 1.9)
        knots += np.where(far < 7, 0.07, 0) + 0.06 * np.exp(-(((far - 8) / 1.2) ** 2)) + 0.03 * near
    share = (rings / 13) % 1
    lines = np.exp(-(((share - 0.5) * 13 / 0.9) ** 2))
    light = -0.06 * lines * np.clip(0.55 + 0.5 * noise(40, 500), 0, 1) - knots
    light += np.repeat([0.016, -0.016, 0.004, -0.028], plank)[None, :]
    light = np.where(own < 2, -0.26, light)
    return np.where((own >= 2) & (own < 3), 0.05, light)


def leather():
    """Small cells, lit from above."""
    cells = noise(6, 6)
    return 0.011 * np.clip(relief(np.abs(cells)), -2, 2)


def iron():
    """Plates with rivets in their corners."""
    y, x = np.mgrid[0:SIZE, 0:SIZE].astype(float)
    plate = SIZE
    light = np.where((x < 2) | (y < 2), -0.3, 0.0)
    light = np.where((light == 0) & ((x < 3) | (y < 3)), 0.06, light)
    across, down = np.minimum(x, plate + 2 - x) - 15, np.minimum(y, plate + 2 - y) - 15
    far = np.hypot(across, down)
    up = np.where(y < plate / 2, down, -down) / 5
    light = np.where(far < 5, 0.05 - 0.07 * up, np.where(far < 6.5, -0.16, light))
    return np.where(light == 0, 0.006 * noise(2, 2), light)


def cloth():
    """Threads that go over and under each other."""
    y, x = np.mgrid[0:SIZE, 0:SIZE]
    over = (x // 4 + y // 4) % 2 == 0
    thread = np.where(over, np.cos((y % 4 - 1.5) * 0.9), np.cos((x % 4 - 1.5) * 0.9))
    return 0.024 * (thread - thread.mean()) + np.where(over, 0.012, -0.012)


def write(path, light):
    """Light is white, shade is black; how much of it covers."""
    cover = np.round(np.clip(np.abs(light), 0, 0.5) * 255)
    pixels = np.stack([np.where(light > 0, 255, 0), cover], axis=-1).astype(np.uint8)
    rows = b"".join(b"\0" + row.tobytes() for row in pixels)

    def chunk(kind, data):
        return struct.pack(">I", len(data)) + kind + data + struct.pack(">I", zlib.crc32(kind + data))

    head = struct.pack(">IIBBBBB", SIZE, SIZE, 8, 4, 0, 0, 0)
    with open(path, "wb") as file:
        file.write(b"\x89PNG\r\n\x1a\n" + chunk(b"IHDR", head) + chunk(b"IDAT", zlib.compress(rows, 9)) + chunk(b"IEND", b""))


for draw in (wood, leather, iron, cloth):
    write(f"{sys.argv[1]}/{draw.__name__}.png", draw())
