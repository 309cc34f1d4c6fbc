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
    """One broad board, so that nothing on it looks parted: fine rings that bend around few knots."""
    y, x = np.mgrid[0:SIZE, 0:SIZE].astype(float)
    rings = x + 9 * noise(420, 240)
    knots = np.zeros((SIZE, SIZE))
    for left, top in ((70, 120), (330, 390)):
        down = (y - top + SIZE / 2) % SIZE - SIZE / 2
        across = (x - left + SIZE / 2) % SIZE - SIZE / 2
        rings += np.sign(across) * 12 * np.exp(-np.abs(across) / 22 - (down / 46) ** 2) * (1 - np.exp(-((across / 5) ** 2)))
        far = np.hypot(across, down / 1.9)
        knots += np.where(far < 7, 0.04, 0) + 0.04 * np.exp(-(((far - 8) / 1.2) ** 2))
    wide = SIZE / 40
    share = (rings / wide) % 1
    lines = np.exp(-(((share - 0.5) * wide / 0.9) ** 2))
    return -0.055 * lines * np.clip(0.55 + 0.5 * noise(40, 500), 0, 1) - knots + 0.008 * noise(60, 900)


def leather():
    """Small cells, lit from above."""
    cells = noise(6, 6)
    return 0.011 * np.clip(relief(np.abs(cells)), -2, 2)


def iron():
    """Brushed from side to side, and hammered a little."""
    return 0.009 * np.clip(noise(220, 2), -2, 2) + 0.006 * np.clip(relief(noise(26, 26)), -2, 2)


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
