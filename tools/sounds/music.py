"""Plays the game's three pieces: `python3 music.py [hub picking playing]` writes them to assets/Sounds.

One theme in D, eight bars long (A), an answer to it (B) and a bridge over a held bass (C). The hub takes its time with
them. Picking and playing have the same bars, the same tempo and the same breath, so the game can cross-fade between
them anywhere and the tune goes on.
"""
import os
import sys
from concurrent.futures import ProcessPoolExecutor
from functools import lru_cache

import numpy as np

from sounds import drum, record
from synth import *

LEAD = 0.05   # the file begins a moment before the first beat, where only old notes fade: a quiet place for the seam


# The composition. A note is its pitch and its beats; - rests; a bar has four beats

THEME = """
    D4 1    A4 1.5  B4 .5   A4 1   | F#4 3   E4 1              | G4 1   B4 1.5  A4 .5   G4 1   | E4 3   - 1
    D4 1    A4 1.5  B4 .5   C#5 1  | D5 2    Bb4 2             | A4 1.5 G4 .5   F#4 1   E4 1   | D4 3   - 1"""
THEME_AGAIN = """
    D4 .5   E4 .5   A4 1.5  B4 .5   A4 1   | F#4 2  E4 .5  D4 .5  E4 1   | G4 1  B4 1  C#5 .5  B4 .5  G4 1  | E4 2  F#4 .5  G4 .5  E4 1
    D4 1    A4 1.5  B4 .5   C#5 1  | D5 1.5  E5 .5   Bb4 2     | A4 1.5 G4 .5   F#4 .5  G4 .5  E4 1   | D4 3   - 1"""
THEME_LAST = """
    D4 1    A4 2    - 1            | F#4 3   - 1               | G4 1   B4 2    - 1            | E4 3   - 1
    D4 1    A4 2    C#5 1          | D5 2    Bb4 2             | A4 2   F#4 1   E4 1           | D4 3   - 1"""
ANSWER = """
    F#5 2   D5 1    E5 1           | C#5 3   A4 1              | B4 1.5 C#5 .5  D5 2           | A4 3   - 1
    G4 1    A4 1    B4 2           | C5 1.5  B4 .5   G4 2      | D5 1.5 B4 .5   A4 1    G4 1   | A4 3   - 1"""
BRIDGE = """
    A4 1.5  B4 .5   A4 2           | G4 1.5  A4 .5   E4 2      | B4 1.5 A4 .5   G4 2           | Bb4 3  - 1
    A4 2    F#4 2                  | D4 2    F#4 2             | E4 1   G4 1    B4 2           | C#5 2  A4 1   G4 1"""

# A second voice that moves when the tune rests and leans on it where the harmony does
THEME_UNDER = """
    F#3 2   A3 2    | D4 2   A3 2   | B3 2   D4 2   | D4 2   C#4 2
    D4 2    A3 2    | B3 2   D4 2   | D4 2   C#4 2  | D4 3   - 1"""
ANSWER_UNDER = """
    D4 4            | E4 2   C#4 2  | D4 2   B3 2   | D4 4
    B3 2    D4 2    | E4 4          | D4 2   B3 2   | D4 2   C#4 2"""
BRIDGE_UNDER = """
    F#3 4           | E3 4          | D3 2   G3 2   | G3 4
    D3 2    F#3 2   | F#3 4         | D3 2   G3 2   | E3 2   G3 2"""

THEME_BASS = """
    D3 2    F#2 1   A2 1   | B2 2   F#2 1   A2 1  | G2 2   D3 1   G2 1  | A2 2   E2 1   A2 1
    D2 2    F#2 1   A2 1   | G2 2   D3 1    G2 1  | A2 2   E2 1   A2 1  | D3 2   A2 1   D2 1"""
ANSWER_BASS = """
    B2 2    F#2 1   B2 1   | A2 2   E2 1    A2 1  | G2 2   D3 1   G2 1  | F#2 2  A2 1   F#2 1
    E2 2    B2 1    G2 1   | C3 2   G2 1    A2 1  | B2 2   G2 1   B2 1  | A2 2   E2 1   A2 1"""
BRIDGE_BASS = """
    D3 3    A2 1    | D3 3   A2 1   | D3 3   A2 1   | D3 4
    A2 2    D3 2    | B2 2   A2 2   | E2 2   G2 2   | A2 3   E2 1"""

# The three inner voices, low to high; each moves as little as it can. The theme has them in two positions
THEME_CHORDS = """
    F#3 A3 D4 4     | F#3 A3 D4 4   | G3 B3 D4 4    | E3 A3 D4 2   E3 A3 C#4 2
    F#3 A3 D4 4     | G3 B3 D4 2    E3 G3 D4 2      | D3 F#3 D4 2  E3 G3 C#4 2   | F#3 A3 D4 4"""
THEME_CHORDS_LOW = """
    D3 F#3 A3 4     | D3 F#3 B3 4   | D3 G3 B3 4    | E3 A3 B3 2   E3 A3 C#4 2
    D3 F#3 A3 4     | D3 G3 B3 2    D3 E3 G3 2      | D3 E3 G3 2   C#3 E3 G3 2   | D3 F#3 A3 4"""
ANSWER_CHORDS = """
    F#3 A3 D4 4     | E3 A3 C#4 4   | D3 F#3 D4 4   | D3 A3 D4 4
    E3 G3 D4 4      | E3 G3 C4 4    | D3 G3 B3 4    | E3 G3 D4 2   E3 G3 C#4 2"""
BRIDGE_CHORDS = """
    F#3 A3 D4 4     | G3 C4 E4 4    | G3 B3 D4 4    | E3 G3 D4 4
    F#3 A3 D4 4     | F#3 A3 D4 4   | G3 B3 D4 4    | G3 A3 C#4 4"""


def notes(text):
    """(beat, pitches, beats) of each note or chord of a part."""
    at, pitches = 0.0, []
    for word in text.replace('|', ' ').split():
        if word[0] in 'ABCDEFG':
            pitches.append(hertz(word))
        elif word != '-':
            if pitches:
                yield at, pitches, float(word)
            at, pitches = at + float(word), []


# The players

@lru_cache(None)
def tone(instrument, hz, seconds, loud, take):
    """A note as it sounds alone. Three takes of each, so that no two neighbours are the same."""
    rng = np.random.default_rng([int(hz * 10), int(seconds * 100), int(loud * 10), take])
    if instrument == 'lute':
        return lute(rng, hz, 3.5, loud)
    if instrument == 'bass':
        return lute(rng, hz, 3.5, loud, 3.2, 0.24)
    if instrument == 'muted':
        return lute(rng, hz, 0.8, loud, 1.5, 0.16, 0.35)
    if instrument == 'pipe':
        return pipe(rng, hz, seconds * 0.94, loud)
    if instrument == 'box':
        return tine(rng, hz, 2.4, loud)
    if instrument == 'drum':
        return drum(rng, hz)
    if instrument == 'wood':
        return strike(rng, 'block', hz, 2.2, 1.2)
    if instrument == 'brush':
        return air(rng, hz, hz, samples(seconds)) * swell(seconds, 0.25)


DAMPED = {'lute': 0.35, 'bass': 0.15, 'muted': 0.12}   # how long a string takes to fall silent under the finger


class Piece:
    """A loop in the making: players in layers, each with its place in the room."""

    def __init__(self, bars, beat, seed):
        self.beat, self.size = beat, bars * 4 * beat
        self.rng = np.random.default_rng(seed)
        # All players breathe together: a little early here, a little late there
        self.breath = wander(np.random.default_rng(bars), bars * 4, bars // 2, 0.010)
        self.layers = {}

    def play(self, layer, instrument, pitch, at, beats=1.0, loud=0.7, pan=0.0, loose=0.006):
        loud = float(np.clip(loud * self.rng.normal(1, 0.07), 0.1, 1))
        step = round(max(loud, 0.2) * 5) / 5
        seconds = beats * self.beat / RATE
        take = int(self.rng.integers(3))
        if instrument in DAMPED:
            sound = tone(instrument, pitch, 0, step, take)[:samples(seconds + DAMPED[instrument])]
            sound = fade(sound, out=DAMPED[instrument])
        else:
            sound = tone(instrument, pitch, round(seconds, 2), step, take)
        late = self.breath[int(at) % len(self.breath)] + self.rng.normal(0, loose)
        start = int(at * self.beat) + samples(LEAD + np.clip(late, -0.04, 0.04))
        track = self.layers.setdefault(layer, np.zeros((2, self.size)))
        places = (start + np.arange(len(sound))) % self.size
        for channel, side in enumerate((np.cos, np.sin)):
            track[channel, places] += loud / step * side((pan + 1) * np.pi / 4) * sound

    def tune(self, layer, instrument, text, bar, octave=0, loud=0.7, pan=0.0, bars=None):
        """A melody, shaped as it is sung: fuller towards the middle of a phrase, lighter off the beat."""
        for at, (pitch,), beats in notes(text):
            if bars and int(at / 4) not in bars:
                continue
            arch = 0.86 + 0.14 * np.sin(np.pi * (at % 16) / 16)
            weight = 1 if at % 2 == 0 else 0.92 if at % 1 == 0 else 0.82
            self.play(layer, instrument, pitch * 2 ** octave, bar * 4 + at, beats, loud * arch * weight, pan)

    def pick(self, layer, instrument, text, bar, pattern, loud=0.5, pan=0.0, skip=0.06):
        """Chords taken apart by fingers. The pattern gives a voice to each half beat of a bar: 0 to 2, or a dot."""
        for at, pitches, beats in notes(text):
            for half in range(int(beats * 2)):
                finger = pattern[int(at * 2 + half) % len(pattern)]
                if finger != '.' and (half == 0 or self.rng.random() > skip):
                    accent = 1 if half % 4 == 0 else 0.85 if half % 2 == 0 else 0.74
                    length = min(2, beats - half / 2)   # a string is damped when its chord is over
                    self.play(layer, instrument, pitches[int(finger)], bar * 4 + at + half / 2, length, loud * accent, pan)

    def tap(self, layer, instrument, pitches, bar, pattern, loud=0.6, pan=0.0, beats=1.0):
        """Eight bars of percussion. A letter a half beat picks the pitch; capitals are taps, small letters hints of one."""
        for step in range(64):
            sign = pattern[step % len(pattern)]
            if sign != '.':
                pitch = pitches['abc'.index(sign.lower())]
                self.play(layer, instrument, pitch, bar * 4 + step / 2, beats, loud * (1 if sign.isupper() else 0.5), pan, 0.004)

    def mix(self, levels):
        """Each layer at its own loudness and distance, all in the same hall, the whole at -22 LUFS."""
        dry, echo = np.zeros((2, 2, self.size))
        for layer, (level, wet) in levels.items():
            track = self.layers[layer] * 10 ** ((level - loudness(self.layers[layer], whole=True)) / 20)
            dry += track
            echo += wet * track
        total = [dry[side] + convolve(echo[side], HALL[side], circular=True) for side in (0, 1)]
        total = np.array([through(channel, high(38), bell(2800, 0.7, -2), circular=True) for channel in total])
        return limit(total * 10 ** ((-22 - loudness(total, whole=True)) / 20), 0.7)


# The pieces

def hub():
    piece = Piece(32, 36750, 1)   # 72 beats a minute
    for bar, chords, bass, pattern in ((0, THEME_CHORDS, THEME_BASS, '.012.10.'), (8, THEME_CHORDS_LOW, THEME_BASS, '.0121012'),
                                       (16, ANSWER_CHORDS, ANSWER_BASS, '.012.121'), (24, THEME_CHORDS, THEME_BASS, '.0.1.2.1')):
        piece.pick('fingers', 'lute', chords, bar, pattern, 0.45, -0.3)
        piece.tune('bass', 'bass', bass, bar, 0, 0.6, 0.05)

    piece.tune('tune', 'lute', THEME, 0, 0, 0.7, 0.22)
    piece.tune('under', 'pipe', THEME_UNDER, 0, 0, 0.45, -0.15, bars=(4, 5, 6, 7))

    piece.tune('winds', 'pipe', THEME_AGAIN, 8, 0, 0.7, 0.1)
    piece.tune('box', 'box', 'A5 1 B5 .5 A5 2.5', 11, 0, 0.5, 0.4)
    piece.tune('box', 'box', '- 1 F#5 1 A5 1 D6 1', 15, 0, 0.5, 0.4)

    piece.tune('tune', 'lute', ANSWER, 16, 0, 0.7, 0.22)
    piece.tune('under', 'pipe', ANSWER_UNDER, 16, 0, 0.5, -0.15)

    piece.tune('box', 'box', THEME_LAST, 24, 1, 0.6, 0.3, bars=(0, 1, 2, 3))
    piece.tune('tune', 'lute', THEME_LAST, 24, 0, 0.6, 0.22, bars=(4, 5, 6, 7))
    piece.tune('under', 'pipe', THEME_UNDER, 24, 0, 0.5, -0.15)
    return piece.mix({'tune': (-24, 0.45), 'fingers': (-28.5, 0.45), 'bass': (-28, 0.2),
                      'winds': (-27, 0.5), 'under': (-31.5, 0.55), 'box': (-28, 0.55)})


FORM = ((0, THEME_CHORDS_LOW, THEME_BASS), (8, THEME_CHORDS, THEME_BASS), (16, ANSWER_CHORDS, ANSWER_BASS),
        (24, BRIDGE_CHORDS, BRIDGE_BASS), (32, THEME_CHORDS, THEME_BASS))
BLOCKS = hertz('D5'), hertz('A4'), hertz('F#5')


def picking():
    piece = Piece(40, 30000, 2)   # 88.2 beats a minute
    for (bar, chords, bass), pattern in zip(FORM, ('0..1..2.', '0.21..2.', '0..12.1.', '0...1...', '0..1.21.')):
        piece.pick('fingers', 'muted', chords, bar, pattern, 0.5, -0.3)
        piece.tune('bass', 'bass', bass, bar, 0, 0.5, 0.05)
    for bar, pattern in ((0, 'B..a..A...B..a..'), (8, 'B..a..AC..B.a.a.'), (16, 'B..a..A...B..a.C'),
                         (24, 'B...........a..a'), (32, 'B..a..AC..B.a.C.')):
        piece.tap('wood', 'wood', BLOCKS, bar, pattern, 0.6, 0.35)

    piece.tune('tune', 'lute', THEME, 0, 0, 0.65, 0.22)
    piece.tune('under', 'pipe', THEME_UNDER, 8, 0, 0.5, -0.15)
    piece.tune('tune', 'lute', THEME_AGAIN, 8, 0, 0.65, 0.22, bars=(0, 1, 4, 5, 6, 7))
    piece.tune('winds', 'pipe', ANSWER, 16, -1, 0.6, 0.1)
    piece.tune('box', 'box', BRIDGE, 24, 1, 0.5, 0.35, bars=(0, 2, 4, 6))
    piece.tune('under', 'pipe', BRIDGE_UNDER, 24, 0, 0.45, -0.15)
    piece.tune('tune', 'lute', THEME_LAST, 32, 0, 0.65, 0.22)
    piece.tune('under', 'pipe', THEME_UNDER, 32, 0, 0.45, -0.15, bars=(4, 5, 6, 7))
    return piece.mix({'tune': (-24.5, 0.45), 'fingers': (-28, 0.4), 'bass': (-29, 0.2),
                      'winds': (-27.5, 0.5), 'under': (-31, 0.55), 'box': (-28, 0.55), 'wood': (-33, 0.45)})


def playing():
    piece = Piece(40, 30000, 3)
    for (bar, chords, bass), pattern in zip(FORM, ('01021012', '01021021', '02120121', '0.1.2.1.', '01021012')):
        piece.pick('fingers', 'muted', chords, bar, pattern, 0.5, -0.3, 0.03)
        piece.tune('bass', 'bass', bass, bar, 0, 0.65, 0.05)
        quiet = bar == 24
        piece.tap('drum', 'drum', (84,), bar, 'A...a...' if quiet else 'A..aA...A...A.a.', 0.7, -0.05)
        piece.tap('wood', 'wood', BLOCKS, bar, 'B..a..A...B..a..' if quiet else 'B..a.aA...B.a.C.', 0.6, 0.35)
        piece.tap('brush', 'brush', (1900,), bar, '..a...a.' if quiet else 'a.Aaa.Aa', 0.5, 0.2, 0.11)

    piece.tune('winds', 'pipe', THEME_LAST, 0, 0, 0.65, 0.15)
    piece.tune('tune', 'lute', THEME_AGAIN, 8, 0, 0.65, 0.22, bars=(3, 4, 5, 6, 7))
    piece.tune('under', 'pipe', THEME_UNDER, 8, 0, 0.5, -0.15)
    piece.tune('winds', 'pipe', ANSWER, 16, -1, 0.65, 0.15)
    piece.tune('under', 'lute', ANSWER_UNDER, 16, 0, 0.5, 0.22)
    piece.tune('under', 'pipe', BRIDGE_UNDER, 24, 0, 0.5, -0.15)
    piece.tune('tune', 'lute', BRIDGE, 24, 0, 0.65, 0.22, bars=(0, 2, 4, 6, 7))
    piece.tune('tune', 'lute', THEME, 32, 0, 0.6, 0.22)
    piece.tune('under', 'pipe', THEME_UNDER, 32, 0, 0.5, -0.15)
    return piece.mix({'tune': (-26, 0.45), 'fingers': (-27, 0.35), 'bass': (-27.5, 0.2),
                      'winds': (-27.5, 0.5), 'under': (-31, 0.45), 'drum': (-31, 0.3), 'wood': (-33, 0.4), 'brush': (-38, 0.3)})


def make(name):
    piece = {'hub': hub, 'picking': picking, 'playing': playing}[name]()
    file = f'music-{name}.ogg'
    write(f'../../assets/Sounds/Clips/{file}', piece, 3.2)
    entry = {'file': file, 'seconds': round(piece.shape[1] / RATE, 3), 'lufs': round(float(loudness(piece, whole=True)), 1),
             'loop': [0, piece.shape[1]]}
    return f'music-{name}', {'group': 'music', 'volume': 0.6, 'variants': [entry]}


if __name__ == '__main__':
    os.chdir(os.path.dirname(os.path.abspath(__file__)))
    os.makedirs('../../assets/Sounds/Clips', exist_ok=True)
    with ProcessPoolExecutor(3) as players:
        record(dict(players.map(make, sys.argv[1:] or ('hub', 'picking', 'playing'))))
