"""Weighs the finished files as a player gets them: `python3 check.py [word]` lists the sounds or the group of that name.

The bands are octaves in dB beside the strongest one. `phone` is what a speaker without bass takes away.
"""
import json
import os
import sys

from synth import *

BANDS = 63, 125, 250, 500, 1000, 2000, 4000, 8000


def decibels(value):
    return 20 * np.log10(max(value, 1e-5))


def phone(f):
    return high(480, 0.54)(f) * high(480, 1.3)(f)


os.chdir(os.path.dirname(os.path.abspath(__file__)))
print(f"{'':24}{'s':>6}{'LUFS':>7}{'peak':>6}{'edge':>6}{'phone':>7}  ", *(f'{band:5}' for band in BANDS))
for name, sound in json.load(open('sounds.json')).items():
    if len(sys.argv) > 1 and sys.argv[1] not in (name, name.split('-')[0], sound['group']):
        continue
    for take in sound['variants']:
        heard = read(f"../../assets/Sounds/Clips/{take['file']}")
        heard = heard.reshape(-1, 2).T if sound['group'] == 'music' else heard[None]
        loop = 'loop' in take
        weight = loudness(heard, 0.4 if loop else 0.2, whole=loop)
        small = loudness([through(channel, phone) for channel in heard], 0.4 if loop else 0.2, whole=loop)
        # a click: the step over a loop's seam beside the largest within it, the first or last sample of anything else
        edge = np.abs(heard[:, [0, -1]]).max()
        if loop:
            edge = np.abs(heard[:, 0] - heard[:, -1]).max() / np.abs(np.diff(heard)).max()
        spectrum = np.abs(np.fft.rfft(heard.sum(0))) ** 2
        hz = np.fft.rfftfreq(heard.shape[1], 1 / RATE)
        bands = np.array([spectrum[(hz > band * 0.71) & (hz < band * 1.41)].sum() for band in BANDS])
        print(f"{take['file']:24}{heard.shape[1] / RATE:6.2f}{weight:7.1f}{decibels(np.abs(heard).max()):6.1f}",
              f"{decibels(edge):5.0f}{small - weight:7.1f}  ", *(f'{10 * np.log10(band / bands.max() + 1e-7):5.0f}' for band in bands))
