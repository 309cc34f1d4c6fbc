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
    y = np.arange(SIZE)[:, None]
    plank = SIZE // 4
    light = 0.018 * noise(200, 3) + 0.018 * noise(420, 9)
    light += np.repeat([0.03, -0.025, 0.015, -0.03], plank)[:, None]
    light = np.where(y % plank < 3, -0.26, light)
    return np.where((y % plank >= 3) & (y % plank < 5), light + 0.05, light)


def leather():
    return 0.02 * relief(noise(4, 4)) + 0.025 * noise(90, 90)


def iron():
    return 0.014 * noise(90, 2) + 0.02 * relief(noise(40, 40)) + 0.025 * noise(150, 110)


def cloth():
    return 0.015 * noise(70, 3) + 0.015 * noise(3, 70) + 0.025 * noise(140, 140)


def write(path, light):
    """Light is white, shade is black; how much of it covers."""
    cover = np.round(np.clip(np.abs(light), 0, 0.5) * 85) * 3
    pixels = np.stack([np.where(light > 0, 255, 0), cover], axis=-1).astype(np.uint8)
    rows = b"".join(b"\0" + row.tobytes() for row in pixels)

    def chunk(kind, data):
        return struct.pack(">I", len(data)) + kind + data + struct.pack(">I", zlib.crc32(kind + data))

    head = struct.pack(">IIBBBBB", SIZE, SIZE, 8, 4, 0, 0, 0)
    with open(path, "wb") as file:
        file.write(b"\x89PNG\r\n\x1a\n" + chunk(b"IHDR", head) + chunk(b"IDAT", zlib.compress(rows, 9)) + chunk(b"IEND", b""))


for draw in (wood, leather, iron, cloth):
    write(f"{sys.argv[1]}/{draw.__name__}.png", draw())
