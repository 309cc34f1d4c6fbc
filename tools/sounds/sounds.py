"""Makes the game's effects, callouts and interface sounds: `python3 sounds.py [name ...]` writes assets/Sounds.

Each recipe below is named after its file. With several variants it runs once for each, with other random numbers.
"""
import json
import os
import sys
import zlib
from concurrent.futures import ProcessPoolExecutor

import numpy as np

from define import define_all
from synth import *

# LUFS of the loudest moment (of the whole, for loops), and how loud to play it in the game
GROUPS = {
    'steps': (-18, 0.35),
    'arms': (-18, 0.8),
    'skills': (-18, 0.9),
    'world': (-18, 0.8),
    'match': (-18, 0.8),
    'voices': (-16, 0.7),
    'interface': (-20, 0.7),
    'chests': (-18, 0.8),
    'loops': (-26, 0.6),
}
RECIPES = {}


def sound(name, group, variants=1, wet=0.25):
    def keep(recipe):
        RECIPES[name] = (recipe, group, variants, wet)
        return recipe
    return keep


# Steps: a toy's foot is a peg of wood, so there is a little wood in every one

@sound('step-grass', 'steps', 4)
def step_grass(rng):
    blade = lambda: rng.uniform(0.2, 1) * air(rng, rng.uniform(900, 2600), 900, 500) * swell(500 / RATE, 0.2)
    blades = grains(rng, line(0.1, (0, 500), (0.03, 900), (0.1, 0)), blade)
    return lay((0, 0.5, level(through(blades, low(3200)))), (0.012, 0.5, thud(125 * rng.uniform(0.9, 1.1), 0.09)),
               (0.012, 0.16, strike(rng, 'board', 210, 4)))


@sound('step-stone', 'steps', 4)
def step_stone(rng):
    hz = 560 * rng.uniform(0.92, 1.1)
    return lay((0, 0.7, strike(rng, 'stone', hz, 1.2)), (0, 0.33, thud(170, 0.06)),
               (0.001, 0.4, strike(rng, 'board', hz * 0.6, 2, 0.5)),
               (rng.uniform(0.026, 0.036), 0.28, strike(rng, 'stone', hz * 1.25, 1.4)))


@sound('step-wood', 'steps', 4)
def step_wood(rng):
    hz = 330 * rng.uniform(0.92, 1.1)
    return lay((0, 0.8, strike(rng, 'board', hz, 1.5, 0.9)), (0, 0.28, thud(120, 0.08)),
               (rng.uniform(0.028, 0.04), 0.3, strike(rng, 'board', hz * 1.3, 1.6, 0.6)))


@sound('step-sand', 'steps', 4)
def step_sand(rng):
    corn = lambda: rng.lognormal(-1, 0.6) * air(rng, rng.uniform(1200, 3000), 1500, 160) * swell(160 / RATE, 0.15)
    crunch = grains(rng, line(0.13, (0, 0), (0.02, 2600), (0.06, 1300), (0.08, 1800), (0.13, 0)), corn)
    return lay((0, 0.6, level(through(crunch, low(3000), high(300)))), (0.01, 0.39, thud(105, 0.08)))


@sound('figure-set', 'steps', 4)
def figure_set(rng):
    hz = 470 * rng.uniform(0.93, 1.08)
    second = rng.uniform(0.035, 0.055)
    return lay((0, 0.9, strike(rng, 'block', hz, 1.1, 1.1)), (0, 0.4, strike(rng, 'board', hz * 0.6, 1.6)),
               (0, 0.28, thud(140, 0.07)),
               (second, 0.3, strike(rng, 'block', hz * 1.12, 1.8)), (second * 1.7, 0.12, strike(rng, 'block', hz * 1.2, 2)))


# Arms

def whoosh(rng, seconds, hz, width=600, peak=0.55):
    """Something swung: the air is highest where it is fastest."""
    curve = hz * (0.45 + 0.55 * swell(seconds, peak, 1.2))
    body = air(rng, curve, width) + 0.5 * air(rng, curve * 1.9, width * 1.6) + 0.6 * air(rng, curve * 0.5, width * 0.5)
    return level(body * swell(seconds, peak, 2.2))


def creak(rng, seconds, hz, slow=22, fast=48):
    """Wood or leather that sticks and slips, each slip a small blow to the same body."""
    parts, at = [], 0.01
    while at < seconds:
        pace = slow + (fast - slow) * at / seconds
        slip = strike(rng, 'board', hz * (1 + 0.25 * at / seconds), 1.8, 0.45)
        parts.append((at, rng.uniform(0.4, 1) * np.sin(np.pi * at / seconds) ** 0.7, slip))
        at += rng.uniform(0.75, 1.25) / pace
    return level(lay(*parts))


@sound('bow-draw', 'arms', 3)
def bow_draw(rng):
    string = air(rng, line(0.55, (0, 420), (0.55, 780)), 260) * swell(0.55, 0.7, 1.5)
    return lay((0, 0.8, creak(rng, 0.52, 430 * rng.uniform(0.92, 1.08))), (0, 0.22, level(string)))


@sound('bow-release', 'arms', 4)
def bow_release(rng):
    hz = 196 * rng.uniform(0.95, 1.06)
    return lay((0, 0.7, lute(rng, hz, 0.3, 1, 0.32, 0.3)), (0, 0.5, strike(rng, 'board', 310, 1.5, 0.7)),
               (0.004, 0.55, whoosh(rng, 0.16, 1900, 900, 0.25)))


@sound('arrow-flight', 'arms', 3)
def arrow_flight(rng):
    flutter = 1 + 0.35 * np.sin(2 * np.pi * 34 * np.arange(samples(0.42)) / RATE)
    return whoosh(rng, 0.42, 1500 * rng.uniform(0.93, 1.07), 380, 0.45) * flutter


@sound('arrow-wood', 'arms', 4)
def arrow_wood(rng):
    hz = 300 * rng.uniform(0.93, 1.08)
    t = np.arange(samples(0.3)) / RATE
    shaft = sum(np.sin(2 * np.pi * 88 * n * t) / n for n in (1, 2, 3, 4))
    shaft *= np.exp(-t * 17) * (1 + 0.5 * np.sin(2 * np.pi * 27 * t))
    return lay((0, 1, strike(rng, 'board', hz, 0.9, 1.1)), (0, 0.44, thud(130, 0.1)),
               (0, 0.25, strike(rng, 'block', hz * 2.9, 0.6)), (0.008, 0.28, level(shaft)))


@sound('sword-air', 'arms', 4)
def sword_air(rng):
    return lay((0, 1, whoosh(rng, 0.3, 1250 * rng.uniform(0.9, 1.1), 620, 0.5)),
               (0.1, 0.05, strike(rng, 'steel', 900, 3, 0.5)))


@sound('sword-draw', 'steps', 3)
def sword_draw(rng):
    edge = air(rng, line(0.22, (0, 1100), (0.22, 2300)), 400) * swell(0.22, 0.8, 1.6)
    ring = through(strike(rng, 'steel', 620 * rng.uniform(0.95, 1.06), 2.2, 0.35), low(2600))
    return lay((0, 0.45, level(edge)), (0.17, 0.5, ring), (0, 0.25, strike(rng, 'board', 420, 2, 0.5)))


@sound('sword-away', 'steps', 3)
def sword_away(rng):
    edge = air(rng, line(0.2, (0, 2100), (0.2, 900)), 400) * swell(0.2, 0.3, 1.6)
    return lay((0, 0.45, level(edge)), (0.17, 0.8, strike(rng, 'block', 360 * rng.uniform(0.95, 1.06), 1.6, 0.8)),
               (0.17, 0.2, thud(150, 0.05)))


@sound('sword-steel', 'arms', 4)
def sword_steel(rng):
    hz = 820 * rng.uniform(0.94, 1.08)
    scrape = air(rng, line(0.09, (0, 1500), (0.09, 2100)), 700) * swell(0.09, 0.2)
    ring = lay((0, 0.75, strike(rng, 'steel', hz, 0.7, 0.6, 0.5)),
               (0.002, 0.5, strike(rng, 'steel', hz * 0.71, 0.8, 0.7, 0.5)))
    return lay((0, 1, through(ring, bell(3000, 0.9, -5), low(8000))), (0, 0.12, level(scrape)),
               (0, 0.33, thud(170, 0.07)), (0, 0.3, strike(rng, 'stone', 700, 0.8)))


@sound('sword-wood', 'arms', 4)
def sword_wood(rng):
    hz = 285 * rng.uniform(0.92, 1.1)
    return lay((0, 1, strike(rng, 'board', hz, 0.9, 1.1)), (0, 0.5, thud(115, 0.12)),
               (0.003, 0.35, level(crackle(rng, line(0.09, (0, 500), (0.09, 20)), (500, 1900)))),
               (0, 0.1, strike(rng, 'steel', 760, 1.5, 0.3)))


@sound('shield-block', 'arms', 4)
def shield_block(rng):
    hz = 520 * rng.uniform(0.94, 1.07)
    boss = through(strike(rng, 'bowl', hz, 1, 0.35, 0.6), low(5000))
    return lay((0, 0.6, boss), (0, 0.9, strike(rng, 'board', 235 * rng.uniform(0.95, 1.05), 1.2, 1.2)),
               (0, 0.5, thud(95, 0.14)))


@sound('mace-throw', 'arms', 3)
def mace_throw(rng):
    turning = 0.6 + 0.4 * np.sin(2 * np.pi * 8.5 * np.arange(samples(0.48)) / RATE - 1)
    return whoosh(rng, 0.48, 820 * rng.uniform(0.93, 1.07), 420, 0.4) * turning


@sound('mace-hit', 'arms', 4)
def mace_hit(rng):
    star = through(strike(rng, 'bowl', 587 * rng.uniform(0.985, 1.015), 1, 0.45), low(4500))
    return lay((0, 0.55, thud(100, 0.16)), (0, 0.8, strike(rng, 'board', 240 * rng.uniform(0.93, 1.07), 1.2, 1.1)),
               (0.002, 0.34, star), (0, 0.3, strike(rng, 'stone', 420, 1.5)))


# Magic is made of the same things as the lamps: warm air, a wick, glass and tuned steel

def glow(rng, seconds, notes, peak=0.6, shimmer=5.5):
    """A chord that swells like light: rubbed glasses, each coming in after the last and flickering by itself."""
    parts = []
    for n, note in enumerate(notes):
        rest, hz = seconds - 0.06 * n, hertz(note)
        size = samples(rest)
        flame = air(rng, hz, shimmer * 2, size) + 0.25 * air(rng, hz * 2.32, shimmer * 3, size)
        tone = np.sin(2 * np.pi * hz * np.arange(size) / RATE)
        parts.append((0.06 * n, 1 / (1 + 0.2 * n), (tone + 0.6 * flame) * swell(rest, peak, 1.5)))
    return level(lay(*parts))


def flames(rng, seconds, hz=420, peak=0.2):
    """Fire in a hurry: low air that flaps, and snaps in it."""
    size = samples(seconds)
    flap = np.clip(1 + 0.5 * wander(rng, size, max(4, int(seconds * 24))), 0.1, 2)
    body = air(rng, hz * 0.4, hz * 0.6, size) + 0.7 * air(rng, hz, hz, size) + 0.3 * air(rng, hz * 2.8, hz * 2, size)
    return level(body * flap * swell(seconds, peak, 1.3) + 1.2 * crackle(rng, 60 * swell(seconds, peak))[:size])


def music_box(rng, notes, pace=0.09, loud=0.8):
    return lay(*((n * pace * rng.uniform(0.97, 1.03), loud * rng.uniform(0.85, 1), tine(rng, hertz(note), 1.3, 0.5))
                 for n, note in enumerate(notes)))


@sound('staff-gather', 'skills', 3)
def staff_gather(rng):
    draught = air(rng, line(0.6, (0, 350), (0.6, 1300)), 420) * swell(0.6, 0.85, 1.6)
    return lay((0, 0.5, glow(rng, 0.62, ('D4', 'A4', 'D5'), 0.85, 9)), (0, 0.4, level(draught)),
               (0.05, 0.25, level(crackle(rng, line(0.5, (0, 10), (0.5, 70)), (500, 1800)))))


@sound('staff-release', 'skills', 3)
def staff_release(rng):
    return lay((0, 0.5, thud(150, 0.2, 0.6)), (0, 0.7, whoosh(rng, 0.32, 1050 * rng.uniform(0.93, 1.07), 600, 0.18)),
               (0.01, 0.22, strike(rng, 'glass', 880, 2, 0.7)), (0, 0.25, strike(rng, 'block', 420, 1.5)))


@sound('fireball-throw', 'skills', 3)
def fireball_throw(rng):
    return lay((0, 0.8, whoosh(rng, 0.6, 620, 420, 0.35)), (0, 0.8, flames(rng, 0.75, 420, 0.3)), (0, 0.28, thud(120, 0.2)))


@sound('fireball-burst', 'skills', 3)
def fireball_burst(rng):
    embers = crackle(rng, line(0.9, (0, 160), (0.2, 90), (0.9, 5)), (450, 2000))
    return lay((0, 0.8, thud(118, 0.4, 0.6)), (0, 1, flames(rng, 0.85, 560, 0.03)),
               (0, 0.4, strike(rng, 'board', 220, 2, 1.2)), (0.05, 0.3, level(embers)))


@sound('frost-nova', 'skills', 3)
def frost_nova(rng):
    def pane():
        hz = hertz(rng.choice(['A5', 'B5', 'D6', 'E6', 'F#6'])) * rng.normal(1, 0.012)
        return rng.uniform(0.2, 1) * strike(rng, 'glass', hz, 0.9, 0.5, 1.3)

    ice = grains(rng, line(0.55, (0, 0), (0.03, 90), (0.2, 45), (0.55, 4)), pane)
    cold = air(rng, line(0.9, (0, 1700), (0.9, 800)), 900) * swell(0.9, 0.12, 1.8)
    return lay((0, 0.5, thud(105, 0.22)), (0, 0.5, strike(rng, 'stone', 360, 1.8)),
               (0.01, 0.7, level(through(ice, bell(3300, 0.8, -5), low(6000)))), (0.01, 0.2, level(cold)))


def thread(seconds, start, end, curve):
    """A figure drawn into a thread of light: one tone that runs away."""
    angle = turns(start * (end / start) ** (np.linspace(0, 1, samples(seconds)) ** curve))
    return np.sin(angle) + 0.3 * np.sin(2 * angle) + 0.5 * np.sin(1.5 * angle)


@sound('blink-out', 'skills', 3)
def blink_out(rng):
    draught = air(rng, line(0.45, (0, 400), (0.45, 1900)), 500) * swell(0.45, 0.88, 1.8)
    return lay((0, 0.4, thread(0.45, 220, 1050, 1.7) * swell(0.45, 0.8, 1.5)), (0, 0.6, level(draught)),
               (0.43, 0.6, strike(rng, 'block', 620, 1.2)), (0.43, 0.22, thud(190, 0.07)))


@sound('blink-in', 'skills', 3)
def blink_in(rng):
    return lay((0, 0.5, strike(rng, 'block', 520, 1.2)), (0, 0.44, thud(150, 0.14)),
               (0.005, 0.4, thread(0.4, 1050, 260, 0.6) * swell(0.4, 0.1, 1.6)),
               (0, 0.5, whoosh(rng, 0.35, 1300, 600, 0.12)))


@sound('cleanse', 'skills', 3)
def cleanse(rng):
    harp = [(0.06 * n, 0.45 + 0.05 * n, lute(rng, hertz(note), 0.9, 0.5, 1.6))
            for n, note in enumerate(('D4', 'F#4', 'A4', 'B4', 'D5', 'F#5', 'A5'))]
    return lay(*harp, (0, 0.35, whoosh(rng, 0.7, 1300, 700, 0.7)),
               (0.42, 0.2, strike(rng, 'glass', hertz('D6'), 1.5, 0.7, 1.4)))


@sound('curse', 'skills', 3)
def curse(rng):
    sink = 2 ** (-3 / 12 * line(0.95, (0, 0), (0.95, 1)) ** 2)
    angles = [turns(hertz(note) * sink) for note in ('D4', 'Eb4', 'Ab3')]
    drone = sum(np.sin(angle) + 0.5 * np.sin(2 * angle) for angle in angles)
    bones = lay(*((0.055 * n * rng.uniform(0.85, 1.15), 0.9 - 0.09 * n, strike(rng, 'block', 520 - 26 * n, 1.3))
                  for n in range(8)))
    whisper = speak(rng, dict(pitch=100, size=1, breath=1), ('hu', 420, (0, -2), 0.6), ('ha', 420, (0, -5), 0.5))
    return lay((0, 0.55, level(drone * swell(0.95, 0.3, 1.3))), (0.05, 0.4, level(bones)), (0, 0.3, level(whisper)),
               (0, 0.22, thud(80, 0.3)))


@sound('healing-nova', 'skills', 3)
def healing_nova(rng):
    return lay((0, 0.75, glow(rng, 1.3, ('D4', 'F#4', 'A4', 'D5'), 0.22, 4)),
               (0.02, 0.5, music_box(rng, ('A5', 'D6', 'F#5'), 0.11)), (0, 0.3, whoosh(rng, 0.9, 900, 500, 0.2)),
               (0, 0.25, thud(110, 0.2)))


@sound('heal', 'skills', 3)
def heal(rng):
    return lay((0, 0.6, glow(rng, 0.8, ('D4', 'A4', 'F#4'), 0.3, 5)),
               (0.03, 0.45, music_box(rng, (('F#5', 'A5'), ('D5', 'A5'), ('A5', 'D6'))[rng.integers(3)], 0.12)),
               (0, 0.3, flames(rng, 0.5, 480)))


@sound('mighty-slash', 'skills', 3)
def mighty_slash(rng):
    blade = through(strike(rng, 'steel', 392, 2.5, 0.6, 1), low(3000))
    return lay((0, 1, whoosh(rng, 0.48, 780, 520, 0.45)), (0.05, 0.6, whoosh(rng, 0.42, 1500, 700, 0.5)),
               (0.2, 0.33, thud(85, 0.2)), (0.18, 0.14, blade))


@sound('charge', 'skills', 3)
def charge(rng):
    gallop, at = [], 0
    for n in range(6):
        gallop += [(at, 0.5 + 0.08 * n, step_wood(rng)), (at, 0.28, thud(105, 0.08)),
                   (at + 0.01, 0.12, strike(rng, 'bowl', 610, 2, 0.15))]
        at += 0.1 * 0.93 ** n * rng.uniform(0.95, 1.05)
    return lay(*gallop, (0, 0.5, whoosh(rng, 0.75, 900, 500, 0.75)))


@sound('charge-hit', 'skills', 3)
def charge_hit(rng):
    return lay((0, 1, shield_block(rng)), (0, 0.5, thud(75, 0.25)), (0.02, 0.25, strike(rng, 'board', 230, 2)),
               (0.05, 0.15, strike(rng, 'bowl', 520, 2, 0.2)))


@sound('protecting-shield', 'skills', 3)
def protecting_shield(rng):
    boss = through(strike(rng, 'bowl', hertz('D4'), 3, 0.8), low(2600))
    return lay((0, 0.5, thud(82, 0.22)), (0, 0.6, strike(rng, 'board', 150, 2.5)), (0.005, 0.5, boss),
               (0.03, 0.5, glow(rng, 1.0, ('A4', 'D5', 'F#5'), 0.15, 6)))


@sound('stun', 'skills', 3)
def stun(rng):
    t = np.arange(samples(0.9)) / RATE
    stars = 0
    for star, hz in enumerate((740, 880, 988)):   # three of them, circling round the head
        round_ = 2.1 * star
        near = np.clip(np.sin(2 * np.pi * 2.5 * t + round_), 0, 1)
        stars = stars + near * np.sin(turns(hz * (1 + 0.025 * np.sin(2 * np.pi * 5 * t + round_))))
    return lay((0, 1, strike(rng, 'block', 350, 1.6, 1.8)), (0, 0.28, thud(150, 0.1)),
               (0.06, 0.25, level(stars * swell(0.9, 0.15, 1.3))))


@sound('bow-gather', 'skills', 3)
def bow_gather(rng):
    draught = air(rng, line(0.8, (0, 300), (0.8, 1500)), 420) * swell(0.8, 0.92, 1.8)
    return lay((0, 0.55, glow(rng, 0.8, ('A4', 'D5', 'E5'), 0.9, 12)), (0, 0.5, level(draught)))    # the bow creaks by itself


@sound('power-shot', 'skills', 3)
def power_shot(rng):
    return lay((0, 0.6, thud(105, 0.22, 0.6)),
               (0, 0.9, whoosh(rng, 0.5, 1250 * rng.uniform(0.94, 1.06), 600, 0.15)),
               (0.005, 0.2, strike(rng, 'glass', hertz('D6'), 1.6, 0.8)))


@sound('star-fall', 'skills', 3)
def star_fall(rng):
    stones = lay(*((0.05 + 0.05 * n * rng.uniform(0.8, 1.2), 0.7 - 0.1 * n, strike(rng, 'stone', 420 + 60 * n, 1.3))
                   for n in range(6)))
    return lay((0, 1, thud(88, 0.42, 0.6)), (0, 0.5, strike(rng, 'board', 180, 2, 1.2)), (0, 0.35, level(stones)),
               (0, 0.4, strike(rng, 'glass', hertz('A5'), 1.1, 0.7, 1.3)), (0, 0.4, whoosh(rng, 0.5, 800, 600, 0.08)))


@sound('burn-flare', 'skills', 3)
def burn_flare(rng):
    embers = crackle(rng, line(0.7, (0, 140), (0.2, 100), (0.7, 8)), (500, 2200))
    return lay((0, 0.9, flames(rng, 0.7, 520, 0.06)), (0, 0.35, thud(130, 0.22)), (0.02, 0.35, level(embers)),
               (0, 0.4, whoosh(rng, 0.45, 700, 450, 0.2)))


@sound('ice-hold', 'skills', 3)
def ice_hold(rng):
    pane = lambda: strike(rng, 'glass', hertz('A5') * rng.uniform(0.9, 1.6), 0.9, 0.4, 1.3)
    growing = lay(*((0.045 * n * rng.uniform(0.85, 1.15), 0.35 + 0.08 * n, pane()) for n in range(7)))
    return lay((0, 0.8, level(through(growing, bell(3300, 0.8, -5), low(6000)))), (0, 0.4, creak(rng, 0.3, 700, 40, 90)),
               (0.28, 0.3, strike(rng, 'stone', 520, 1.4)))


@sound('ice-break', 'skills', 3)
def ice_break(rng):
    def splinter():
        return rng.uniform(0.2, 1) * strike(rng, 'glass', hertz('D6') * rng.uniform(0.8, 1.7), 0.9, 0.35, 1.3)

    falling = grains(rng, line(0.5, (0, 120), (0.1, 60), (0.5, 6)), splinter)
    return lay((0, 0.6, strike(rng, 'stone', 640, 1.1)), (0, 0.25, thud(170, 0.08)),
               (0, 0.8, level(through(falling, bell(3300, 0.8, -5), low(6000)))))


@sound('curse-hit', 'skills', 3)
def curse_hit(rng):
    sink = 2 ** (-5 / 12 * line(0.7, (0, 0), (0.7, 1)))
    drone = sum(np.sin(turns(hertz(note) * sink)) for note in ('D4', 'Ab4', 'Eb4'))
    return lay((0, 0.6, thud(78, 0.35, 0.6)), (0, 0.5, level(drone * swell(0.7, 0.06, 1.6))),
               (0, 0.4, strike(rng, 'block', 300, 1.8, 1.4)), (0.02, 0.3, whoosh(rng, 0.5, 600, 400, 0.1)))


# The world

def falling_wood(rng, count, seconds, hz):
    """Pieces that come down one after another, the small ones last."""
    at = np.sort(rng.uniform(0.08, seconds, count))
    return lay(*((s, 0.65 * (1 - s / seconds) + 0.1, strike(rng, 'board', hz * rng.uniform(0.9, 2.2), 1.1, 0.6)) for s in at))


@sound('crate-break', 'world', 3)
def crate_break(rng):
    planks = [(rng.uniform(0, 0.07), rng.uniform(0.4, 0.8), strike(rng, 'board', rng.uniform(230, 560), 0.8, 0.9))
              for _ in range(5)]
    return lay((0, 0.5, thud(110, 0.14)), *planks,
               (0, 0.5, level(crackle(rng, line(0.2, (0, 900), (0.2, 40)), (400, 1900)))),
               (0, 0.75, falling_wood(rng, 7, 0.5, 360)))


@sound('barrel-burst', 'world', 3)
def barrel_burst(rng):
    hoop = through(strike(rng, 'bowl', 410 * rng.uniform(0.95, 1.05), 2, 0.35), low(2800))
    return lay((0, 0.55, thud(78, 0.26)), (0, 0.8, strike(rng, 'block', 215, 1.5, 2)),
               (0.01, 0.4, level(crackle(rng, line(0.15, (0, 800), (0.15, 40)), (350, 1500)))),
               (0.03, 0.3, hoop), (0.21, 0.16, hoop), (0, 0.8, falling_wood(rng, 6, 0.5, 270)))


@sound('flame-lit', 'world', 3)
def flame_lit(rng):
    return lay((0, 0.35, level(crackle(rng, line(0.1, (0, 500), (0.1, 80)), (700, 2200)))),
               (0.02, 0.8, whoosh(rng, 0.35, 700 * rng.uniform(0.93, 1.07), 480, 0.25)),
               (0.03, 0.7, flames(rng, 0.5, 380, 0.2)), (0.06, 0.16, glow(rng, 0.5, ('A4',), 0.3)))


@sound('flame-out', 'world', 3)
def flame_out(rng):
    puff = air(rng, line(0.16, (0, 620), (0.16, 300)), 420) * swell(0.16, 0.2)
    smoke = air(rng, line(0.55, (0, 1900), (0.55, 900)), 800) * swell(0.55, 0.1, 2)
    return lay((0, 1, level(puff)), (0.05, 0.2, level(smoke)), (0, 0.28, thud(120, 0.1)))


@sound('point-capture', 'world', 3)
def point_capture(rng):
    lights = [(0.075 * n, 0.35, flame_lit(rng)) for n in range(4)]
    return lay(*lights, (0, 0.39, thud(98, 0.2)), (0, 0.5, strike(rng, 'stone', 300, 2.5)),
               (0.1, 0.6, lute(rng, hertz('D3'), 1.2, 0.7)), (0.1, 0.5, music_box(rng, ('A4', 'D5', 'A5'), 0.13)))


# The match. Its signals are in D, as the music is

def strum(rng, notes, seconds=1.6, loud=0.7, pace=0.022):
    return lay(*((n * pace, 1, lute(rng, hertz(note), seconds, loud * rng.uniform(0.9, 1))) for n, note in enumerate(notes)))


@sound('turn-begin', 'match')
def turn_begin(rng):
    return lay((0, 0.45, strike(rng, 'block', 440, 1.6)), (0.01, 0.7, lute(rng, hertz('D4'), 1.0, 0.7, 1.6)),
               (0.13, 0.8, lute(rng, hertz('A4'), 1.1, 0.7, 1.6)), (0.13, 0.2, tine(rng, hertz('A5'), 0.9, 0.5)))


@sound('turn-other', 'match')
def turn_other(rng):
    return lay((0, 0.45, strike(rng, 'block', 330, 1.8)), (0.01, 0.75, lute(rng, hertz('A4'), 1.0, 0.6, 1.5)),
               (0.13, 0.7, lute(rng, hertz('E4'), 1.0, 0.55, 1.5)))


@sound('time-short', 'match')
def time_short(rng):
    ticks = [(0.25 * n, 0.8, strike(rng, 'block', (560, 420)[n % 2], 1.4, 1.2)) for n in range(4)]
    return lay(*ticks, (0, 0.5, lute(rng, hertz('D3'), 0.5, 0.6, 0.8, 0.5)),
               (0.5, 0.5, lute(rng, hertz('Eb3'), 0.7, 0.6, 0.9, 0.4)), (0, 0.12, flames(rng, 1.0, 420, 0.5)))


@sound('time-tick', 'match', 3)
def time_tick(rng):
    return lay((0, 0.9, strike(rng, 'block', 500 * rng.uniform(0.97, 1.03), 1.6, 1.5)), (0, 0.17, thud(180, 0.05)))


def drum(rng, hz=84, loud=1.0):
    """A small frame drum, played with the hand."""
    return lay((0, loud, thud(hz, 0.3, 0.25)), (0, 0.35 * loud, thud(hz * 1.59, 0.16, 0.15)),
               (0, 0.12 * loud, level(air(rng, 500, 500, samples(0.05)) * swell(0.05, 0.1))))


@sound('victory', 'match')
def victory(rng):
    beat = 0.3
    tune = [(0, 'D4', 1), (1, 'A4', 1.4), (2.5, 'B4', 0.45), (3, 'A4', 0.9), (4, 'D5', 2.6)]
    horns = [(at * beat, 0.34, pipe(rng, hertz(note), length * beat, 0.8, 0.03, 0.04)) for at, note, length in tune]
    chords = (0, 'D3 A3 F#4'), (2, 'G3 B3 D4'), (3, 'A3 C#4 E4'), (4, 'D3 A3 D4 F#4 A4')
    strings = [(at * beat, 0.42, strum(rng, chord.split(), 1.5)) for at, chord in chords]
    drums = [(at * beat, 0.7, drum(rng)) for at in (0, 2, 3, 3.5, 4)]
    box = music_box(rng, ('F#5', 'A5', 'D6'), 0.12)
    return fade(lay(*horns, *strings, *drums, (4.5 * beat, 0.35, box))[:samples(3.2)], out=0.9)


@sound('defeat', 'match')
def defeat(rng):
    beat = 0.38
    tune = [(0, 'D4', 1), (1, 'A4', 1.4), (2.5, 'G4', 0.5), (3, 'F4', 0.95), (4, 'D4', 2.2)]
    horns = [(at * beat, 0.36, pipe(rng, hertz(note), length * beat, 0.6, 0.06, 0.08)) for at, note, length in tune]
    chords = (0, 'D3 A3 D4'), (2, 'Bb2 F3 D4'), (4, 'D3 A3 F4')
    strings = [(at * beat, 0.42, strum(rng, chord.split(), 1.7, 0.5, 0.035)) for at, chord in chords]
    return fade(lay(*horns, *strings, (4.9 * beat, 0.3, flame_out(rng)))[:samples(3.4)], out=1.0)


# The interface: small things of wood, paper and felt under a finger

@sound('press', 'interface', 3, 0.15)
def press(rng):
    return lay((0, 0.9, strike(rng, 'block', 520 * rng.uniform(0.97, 1.04), 1.3, 0.8)), (0, 0.28, thud(210, 0.05)))


@sound('back', 'interface', 1, 0.15)
def back(rng):
    return lay((0, 0.7, strike(rng, 'block', 430, 2, 0.8)), (0.06, 0.8, strike(rng, 'block', 320, 2.2, 0.9)),
               (0.06, 0.22, thud(170, 0.05)))


@sound('tab', 'interface', 3, 0.15)
def tab(rng):
    slide = air(rng, line(0.07, (0, 700), (0.07, 1300)), 500) * swell(0.07, 0.6)
    return lay((0, 0.4, level(slide)), (0.055, 0.8, strike(rng, 'block', 560 * rng.uniform(0.98, 1.03), 1.8, 0.7)))


@sound('toggle-on', 'interface', 1, 0.15)
def toggle_on(rng):
    return lay((0, 0.6, strike(rng, 'block', 440, 1.8, 0.7)), (0.07, 0.9, strike(rng, 'block', 660, 1.8, 0.9)),
               (0.07, 0.12, tine(rng, hertz('E5'), 0.35, 0.4)))


@sound('toggle-off', 'interface', 1, 0.15)
def toggle_off(rng):
    return lay((0, 0.7, strike(rng, 'block', 620, 1.8, 0.7)), (0.07, 0.9, strike(rng, 'block', 400, 2, 0.9)))


def paper(rng, seconds, start, end, peak=0.4):
    """A sheet moved: air with many small creases in it."""
    creases = np.clip(1 + 0.7 * wander(rng, samples(seconds), max(4, int(seconds * 140))), 0, 3)
    return level(air(rng, line(seconds, (0, start), (seconds, end)), 1000) * creases * swell(seconds, peak, 1.4))


@sound('popup-open', 'interface', 1, 0.18)
def popup_open(rng):
    return lay((0, 0.6, paper(rng, 0.2, 700, 1500, 0.6)), (0.13, 0.7, strike(rng, 'block', 392, 2.2)),
               (0.13, 0.45, lute(rng, hertz('A4'), 0.4, 0.4, 0.7)))


@sound('popup-close', 'interface', 1, 0.18)
def popup_close(rng):
    return lay((0, 0.6, paper(rng, 0.18, 1400, 600, 0.3)), (0.12, 0.8, strike(rng, 'block', 294, 2.5)),
               (0.12, 0.28, thud(150, 0.06)))


@sound('refuse', 'interface', 3, 0.15)
def refuse(rng):
    knock = lambda hz: lay((0, 0.8, strike(rng, 'board', hz, 2, 0.7)), (0, 0.39, thud(hz * 0.8, 0.08)))
    return lay((0, 0.8, knock(330)), (0.11, 1, knock(262)))


@sound('reward', 'interface')
def reward(rng):
    return lay((0, 0.75, music_box(rng, ('D5', 'F#5', 'A5', 'D6'), 0.095)),
               (0, 0.4, strum(rng, ('D3', 'A3', 'F#4'), 1.1, 0.5)))


@sound('coins', 'interface', 3)
def coins(rng):
    at = np.cumsum(rng.uniform(0.03, 0.085, 5))
    clinks = [(s, rng.uniform(0.4, 0.9), strike(rng, 'coin', rng.uniform(1150, 1650), 1.2, 0.6, 1.1)) for s in at]
    return lay((0, 1, through(lay(*clinks), bell(3600, 0.8, -8), low(6500))), (0, 0.35, strike(rng, 'board', 260, 2.5, 0.6)))


@sound('level-up', 'interface')
def level_up(rng):
    run = [(0.11 * n, 0.55, lute(rng, hertz(note), 1.0, 0.7, 1.6)) for n, note in enumerate(('D4', 'E4', 'F#4', 'A4'))]
    return fade(lay(*run, (0.44, 0.6, strum(rng, ('D3', 'A3', 'D4', 'F#4', 'D5'), 1.5, 0.7)),
                    (0.46, 0.4, music_box(rng, ('A5', 'D6'), 0.12)), (0.42, 0.35, flame_lit(rng)))[:samples(2.1)], out=0.7)


@sound('card-take', 'interface', 3, 0.15)
def card_take(rng):
    return lay((0, 0.9, paper(rng, 0.13, 900, 1700 * rng.uniform(0.9, 1.1), 0.6)),
               (0.09, 0.25, strike(rng, 'block', 700, 1.2, 0.4)))


@sound('card-lay', 'interface', 3, 0.15)
def card_lay(rng):
    return lay((0, 0.5, paper(rng, 0.12, 1500, 700, 0.5)), (0.07, 0.39, thud(160, 0.07)),
               (0.07, 0.5, strike(rng, 'board', 300 * rng.uniform(0.94, 1.06), 3, 0.5)))


@sound('chest-open', 'interface')
def chest_open(rng):
    latch = lay((0, 0.7, through(strike(rng, 'bowl', 700, 1.5, 0.12), low(3500))),
                (0.05, 0.8, strike(rng, 'board', 260, 1.8)))
    return fade(lay((0, 0.8, latch), (0.12, 0.45, creak(rng, 0.42, 300, 18, 34)), (0.5, 0.3, thud(110, 0.12)),
                    (0.48, 0.6, glow(rng, 1.2, ('D4', 'A4', 'F#4', 'D5'), 0.2, 5)),
                    (0.52, 0.5, music_box(rng, ('F#5', 'A5', 'D6'), 0.1)))[:samples(1.9)], out=0.6)


# Chests: wood and brass, then light. What rings is in D, as the music is

@sound('chest-land', 'chests', wet=0.4)
def chest_land(rng):
    rattle = [(rng.uniform(0.05, 0.3), rng.uniform(0.1, 0.35), strike(rng, 'coin', rng.uniform(1100, 1700), 1.4, 0.5)) for _ in range(7)]
    return lay((0, 1.0, thud(62, 0.34, 0.45)), (0, 0.8, strike(rng, 'board', 118, 1.4, 1.6)), (0.004, 0.5, strike(rng, 'stone', 260, 1.2, 2.0)),
               (0, 0.3, air(rng, 700, 900, samples(0.3)) * swell(0.3, 0.03)), (0.2, 0.5, strike(rng, 'board', 165, 1.4)), (0.2, 0.4, thud(84, 0.14)), *rattle)


@sound('chest-knock', 'chests', 3, 0.35)
def chest_knock(rng):
    hz = 190 * rng.uniform(0.93, 1.08)
    return lay((0, 0.5, strike(rng, 'block', hz * 1.5, 1.5)), (0.08, 0.9, strike(rng, 'board', hz, 1.4)), (0.08, 0.5, thud(96, 0.1)),
               (0.1, 0.18, strike(rng, 'coin', rng.uniform(1200, 1600), 1.5, 0.5)), (0.17, 0.35, strike(rng, 'block', hz * 1.3, 1.7)))


@sound('chest-gather', 'chests', wet=0.3)
def chest_gather(rng):
    """Everything rises towards the moment at which the lid gives way."""
    long = 0.62
    rise = line(long, (0, 0.05), (0.35, 0.35), (long, 1))
    hz = line(long, (0, 146.8), (long, 587.3))
    tremble = 0.6 + 0.4 * np.sin(turns(line(long, (0, 9), (long, 24))))
    hum = (np.sin(turns(hz)) + 0.5 * np.sin(turns(hz * 1.5)) + 0.3 * np.sin(turns(hz * 2.0))) * rise * tremble
    wind = air(rng, line(long, (0, 300), (long, 3200)), 500) * rise ** 2
    knocks = [(s, 0.15 + 0.5 * s / long, strike(rng, 'block', 240 + 260 * s, 1.4)) for s in np.cumsum(np.linspace(0.1, 0.035, 9)) if s < long - 0.03]
    return fade(lay((0, 0.5, level(hum)), (0, 0.4, level(wind)), *knocks)[:samples(long)], out=0.02)


@sound('chest-lid', 'chests', wet=0.3)
def chest_lid(rng):
    return lay((0, 0.8, through(strike(rng, 'bowl', 620, 1.4, 0.15), low(3600))), (0, 0.7, thud(95, 0.16)), (0.01, 0.8, strike(rng, 'board', 210, 1.2)),
               (0.16, 0.5, strike(rng, 'board', 150, 1.6)), (0.2, 0.3, thud(110, 0.1)))


@sound('chest-burst', 'chests', wet=0.45)
def chest_burst(rng):
    boom = air(rng, line(0.7, (0, 1800), (0.7, 250)), 900) * swell(0.7, 0.03)
    return fade(lay((0, 0.9, thud(55, 0.4)), (0, 0.5, level(boom)), (0.01, 0.75, strum(rng, ('D3', 'A3', 'D4', 'F#4', 'A4'), 1.8, 0.9)),
                    (0.05, 0.5, glow(rng, 1.7, ('D4', 'A4', 'D5', 'F#5'), 0.05, 5)), (0.07, 0.5, music_box(rng, ('A5', 'D6', 'F#6', 'A6'), 0.06)))[:samples(2.4)], out=0.9)


@sound('chest-orb', 'chests', 5, 0.4)
def chest_orb(rng):
    note = rng.choice(('D6', 'E6', 'F#6', 'A6', 'B6'))
    up = air(rng, line(0.26, (0, 900), (0.26, 4200)), 900) * swell(0.26, 0.35)
    return lay((0, 0.35, level(up)), (0.03, 0.5, tine(rng, hertz(note), 0.9, 0.6)))


@sound('chest-close', 'chests', wet=0.3)
def chest_close(rng):
    return lay((0, 0.25, creak(rng, 0.2, 300, 18, 30)), (0.18, 0.9, strike(rng, 'board', 170, 1.3)), (0.18, 0.8, thud(90, 0.16)), (0.2, 0.3, through(strike(rng, 'bowl', 700, 1.6, 0.1), low(3000))))


@sound('card-fly', 'chests', 3, 0.35)
def card_fly(rng):
    down = air(rng, line(0.5, (0, 3600 * rng.uniform(0.9, 1.1)), (0.5, 700)), 700) * swell(0.5, 0.55)
    return lay((0, 0.4, level(down)), (0.44, 0.35, strike(rng, 'glass', hertz('D6') * rng.choice((1, 1.2, 1.5)), 1.6, 0.5)), (0.44, 0.2, paper(rng, 0.1, 1300, 900, 0.5)))


@sound('card-turn', 'chests', 3, 0.2)
def card_turn(rng):
    return lay((0, 0.9, paper(rng, 0.16, 1000, 2600 * rng.uniform(0.9, 1.1), 0.6)), (0.13, 0.35, strike(rng, 'block', 520 * rng.uniform(0.95, 1.05), 1.3, 0.5)))


@sound('card-common', 'chests', wet=0.35)
def card_common(rng):
    return lay((0, 0.6, lute(rng, hertz('D4'), 0.9, 0.6)), (0.05, 0.4, lute(rng, hertz('A4'), 0.9, 0.5)))


@sound('card-uncommon', 'chests', wet=0.35)
def card_uncommon(rng):
    return lay((0, 0.6, lute(rng, hertz('D4'), 1.1, 0.7)), (0.06, 0.5, music_box(rng, ('A5', 'D6'), 0.08)))


@sound('card-rare', 'chests', wet=0.4)
def card_rare(rng):
    return lay((0, 0.6, strum(rng, ('D3', 'A3', 'F#4'), 1.3, 0.7)), (0.05, 0.6, music_box(rng, ('D5', 'A5', 'D6', 'F#6'), 0.065)))


@sound('card-epic', 'chests', wet=0.45)
def card_epic(rng):
    return fade(lay((0, 0.5, thud(70, 0.25)), (0, 0.75, strum(rng, ('D3', 'A3', 'D4', 'F#4', 'A4'), 1.7, 0.8)), (0.04, 0.6, music_box(rng, ('D5', 'F#5', 'A5', 'D6', 'F#6', 'A6'), 0.06)),
                    (0.05, 0.35, glow(rng, 1.3, ('A4', 'D5', 'F#5'), 0.15, 5)))[:samples(1.9)], out=0.6)


@sound('card-legendary', 'chests', wet=0.5)
def card_legendary(rng):
    """What one opens chests for: the whole band for three beats."""
    run = [(0.085 * n, 0.5, pipe(rng, hertz(note), 0.5 if n < 4 else 1.5, 0.8, 0.04, 0.03)) for n, note in enumerate(('D5', 'F#5', 'A5', 'B5', 'D6'))]
    return fade(lay((0, 1.0, thud(52, 0.45)), (0, 0.5, strike(rng, 'bowl', hertz('D4'), 1.4, 1.6)), (0, 0.8, strum(rng, ('D3', 'A3', 'D4', 'F#4', 'A4', 'D5'), 2.4, 0.9)), *run,
                    (0.34, 0.7, strum(rng, ('G3', 'D4', 'B4', 'D5'), 1.4, 0.7)), (0.68, 0.8, strum(rng, ('D3', 'A3', 'D4', 'F#4', 'A4', 'D5'), 2.4, 0.9)),
                    (0.1, 0.5, music_box(rng, ('D6', 'F#6', 'A6', 'D7', 'A6', 'D7'), 0.1)), (0.1, 0.5, glow(rng, 2.6, ('D4', 'A4', 'D5', 'F#5'), 0.2, 5)))[:samples(3.1)], out=1.1)


@sound('card-gold', 'chests', wet=0.5)
def card_gold(rng):
    at = np.cumsum(rng.uniform(0.035, 0.08, 12))
    notes = ('D7', 'A6', 'F#7', 'E7', 'B6', 'A7')
    return lay(*[(s, 0.7 * (1 - i / 16), strike(rng, 'glass', hertz(notes[i % 6]), 1.2, 0.7)) for i, s in enumerate(at)])


# Loops close on themselves: whatever rings over the end is heard at the start

def around(seconds, *parts):
    size = samples(seconds)
    result = lay(*parts)
    return np.pad(result, (0, -len(result) % size)).reshape(-1, size).sum(0)


@sound('fire-loop', 'loops')
def fire_loop(rng):
    size = samples(20)
    flap = np.clip(1 + 0.28 * wander(rng, size, 180) + 0.2 * wander(rng, size, 24), 0.2, 2)
    body = 0.7 * air(rng, 190, 200, size) + 0.6 * air(rng, 560, 500, size) + 0.25 * air(rng, 1500, 1400, size)
    flurries = 12 + 60 * np.clip(wander(rng, size, 50) - 1.2, 0, 2)
    snaps = crackle(rng, flurries, (600, 2600), True) + crackle(rng, flurries * 0.1, (260, 700), True)
    return body * flap * 0.045 + np.tanh(snaps) * 0.6   # no snap may make anyone jump


def owl(rng, hz):
    call = []
    for at, length, loud in ((0, 0.42, 0.8), (0.78, 0.16, 0.6), (1.0, 0.16, 0.7), (1.24, 0.55, 1.0)):
        t = np.arange(samples(length)) / RATE
        angle = turns(hz * (1 + 0.05 * np.sin(np.pi * t / length) + 0.004 * np.sin(2 * np.pi * 9 * t)))
        call.append((at, loud, (np.sin(angle) + 0.12 * np.sin(2 * angle)) * swell(length, 0.35, 1.2)))
    return lay(*call)


def thrush(rng, hz):
    """One small bird far off, half asleep."""
    notes, at = [], 0
    for _ in range(rng.integers(3, 6)):
        length = rng.uniform(0.07, 0.16)
        t = np.linspace(0, 1, samples(length))
        angle = turns(hz * rng.uniform(0.85, 1.15) * (1 + rng.uniform(-0.12, 0.12) * t))
        notes.append((at, rng.uniform(0.5, 1), np.sin(angle) * swell(length, 0.4, 1.2)))
        at += length + rng.uniform(0.03, 0.12)
    return lay(*notes)


@sound('wind-loop', 'loops')
def wind_loop(rng):
    seconds = 64   # an owl that calls twice a minute is company, one that calls every ten seconds is a clock
    size = samples(seconds)
    gust = np.clip(0.8 + 0.2 * wander(rng, size, 18), 0.3, 2)
    rise = 0.6 + 0.5 * gust
    wind = air(rng, 310 * rise, 200) * gust + 0.45 * air(rng, 760 * rise, 420) * gust ** 1.6 + 0.3 * air(rng, 150, 130, size)
    far = lambda bird: through(level(convolve(bird, HALL[0])), low(2600))
    owls = (9.2, 0.34, far(owl(rng, 470))), (38.5, 0.24, far(owl(rng, 440)))
    thrushes = [(at, loud, far(thrush(rng, hz))) for at, loud, hz in ((22.3, 0.05, 1750), (24.6, 0.03, 1900), (51.7, 0.04, 1650))]
    birds = around(seconds, *owls, *thrushes)
    return wind * 0.1 + birds


# Callouts. Every throat has its size (1 is grown up), its pitch in Hz and its manners

VOICES = {
    'knight': dict(pitch=172, size=1.16, breath=0.12, growl=0.22, helmet=True),
    'archer': dict(pitch=268, size=1.27, breath=0.3, haste=1.12),
    'mage': dict(pitch=142, size=1.1, breath=0.25, tremble=0.35, haste=0.92),
    'cleric': dict(pitch=220, size=1.2, breath=0.18, haste=0.96, lively=1),   # she nearly sings
    'ruvor': dict(pitch=198, size=1.12, breath=0.15, growl=0.12, kin='knight'),
    'rorevo': dict(pitch=122, size=1.05, breath=0.12, haste=0.92, kin='mage'),
    'viraz': dict(pitch=292, size=1.18, breath=0.45, tremble=0.2, haste=0.94, kin='cleric'),
    'zevid': dict(pitch=112, size=1.08, breath=1.1, growl=0.1, haste=0.88, kin='archer'),
}
# A call is its syllables: letters, milliseconds, steps of the voice in semitones, loudness
CALLS = {
    'knight': {
        'picked': ['hm 110 0/1 .7, ho 190 3/5/1 1', 'ho 200 1/5 1', 'hup 150 3/4 1'],
        'attack': ['hia 260 2/7/1 1.3', 'hoa 250 4/6/-1 1.3', 'hup 100 1/2 .9, ha 200 6/5/0 1.3'],
        'hurt': ['uf 190 5/0 1', 'o@f 210 6/3/-1 1', 'um 200 4/-1 .9'],
        'death': ['oa 240 5/4 1, ou 480 2/-2/-9 .8', 'ao 300 6/1 1, uf 420 -1/-8 .6', 'ho 130 5/5 .9, hou 560 3/0/-9 .8'],
        'heal': ['ha 120 0/2 .7, am 330 4/5/2 .8', 'mom 380 0/4/3 .8', 'ho 130 2/3 .8, ho 220 5/4 .8'],
        'refused': ['um 140 0/-1 .8, um 190 -3/-5 .8', 'h@ 130 1/0 .8, h@ 190 -3/-4 .8', 'mo 300 0/1/-6 .8'],
    },
    'archer': {
        'picked': ['hm 180 0/5 .8', 'ei 170 2/6 .9', 'ia 190 1/4/5 .9'],
        'attack': ['ha 170 4/5/1 1.1', 'iap 170 3/6/4 1.1', 'hei 190 3/6/2 1.1'],
        'hurt': ['au 180 6/0 .9', '@f 170 5/0 .9', 'ia 180 7/2 .9'],
        'death': ['ao 220 6/3 .9, hu 430 1/-2/-7 .7', 'a@ 280 5/0 .9, uf 380 -2/-8 .6', 'hia 240 7/4 .9, a@ 420 1/-6 .6'],
        'heal': ['ha 320 2/6/4 .8', 'm 110 0/0 .7, ma 270 5/7/5 .8', 'oa 330 0/5/4 .8'],
        'refused': ['@m 130 1/0 .8, @m 170 -3/-4 .8', 'ho 290 0/1/-5 .7', 'm 120 2/2 .8, m@ 190 -2/-3 .8'],
    },
    'mage': {
        'picked': ['hm 330 -1/1/5 .8', 'oh 130 1/2 .7, ho 230 3/5/2 .9', 'a 140 0/1 .7, ha 250 4/5 .9'],
        'attack': ['ho 130 0/1 .8, ra 280 5/8/3 1.2', 'ua 310 0/7/4 1.2', 'um 130 0/0 .8, pa 240 7/6/2 1.2'],
        'hurt': ['oi 220 6/3 .9', 'uf 220 4/-1 .9', 'ao 240 7/1 .9'],
        'death': ['oio 320 6/4/2 .9, ou 520 0/-2/-8 .7',
                  'ha 260 5/1 .9, hom 520 -1/-8 .7',
                  'am 260 4/3 .8, aou 600 2/-1/-8 .7'],
        'heal': ['am 420 0/4/2 .8', 'ho 130 3/4 .7, ho 130 4/5 .7, ho 210 3/1 .7', 'mam 430 -1/3/1 .8'],
        'refused': ['mm 170 1/0 .8, mo 260 -2/-5 .8',
                    'u@ 360 0/1/-5 .8',
                    'h@ 130 0/0 .7, hm 120 -1/-1 .7, m 220 -3/-5 .8'],
    },
    'cleric': {
        'picked': ['a 150 0/0 .8, a 230 5/5 .9', 'mo 260 2/5 .8', 'hai 250 4/7 .8'],
        'attack': ['ha 240 5/7/2 1.1', 'hoa 270 2/7/5 1.1', 'ei 110 2/2 .9, ia 210 7/5 1.1'],
        'hurt': ['o 190 6/1 .9', 'ao 220 7/2 .9', 'um 210 5/0 .8'],
        'death': ['a 260 5/3 .9, ao 520 1/-2/-7 .7',
                  'o 260 7/3 .9, um 480 0/-7 .6',
                  'ha 240 6/4 .9, o 260 2/1 .7, um 320 -3/-7 .6'],
        'heal': ['a 170 0/0 .7, a 170 4/4 .8, a 300 7/7 .8', 'ma 420 4/7/5 .8', 'oa 420 0/5/4 .8'],
        'refused': ['m 140 2/1 .8, m 220 -2/-3 .8', 'o 130 2/2 .8, ou 250 -1/-4 .7', 'um 330 1/2/-4 .8'],
    },
}


def call(rng, who, text):
    voice = VOICES[who]
    syllables = [syllable.split() for syllable in text.split(',')]
    said = speak(rng, voice, *((letters, float(length), [float(step) for step in steps.split('/')], float(loud))
                               for letters, length, steps, loud in syllables))
    if voice.get('helmet'):   # heard through tin
        said = through(said, bell(640, 3, 6), bell(1480, 4, 4), low(3800))
        said = lay((0, 1, said), (0.0016, 0.3, said))
    return through(said, high(320, 0.6), bell(3300, 0.7, -5), low(6000))   # a toy has a small chest


for who, voice in VOICES.items():   # a commander says what his kin says, in a voice of his own
    for occasion, takes in CALLS[voice.get('kin', who)].items():
        say = lambda rng, take, who=who, takes=takes: call(rng, who, takes[take])
        RECIPES[f'{who}-{occasion}'] = say, 'voices', len(takes), 0.2


# The bench

def make(name):
    """All variants of a sound, finished and written; tells what sounds.json holds about it."""
    recipe, group, variants, wet = RECIPES[name]
    wanted, volume = GROUPS[group]
    files = []
    for take in range(variants):
        rng = np.random.default_rng(zlib.crc32(f'{name}-{take}'.encode()))
        loop = group == 'loops'
        dry = recipe(rng, take) if group == 'voices' else recipe(rng)
        made = room(dry, wet, loop)
        made = from_quietest(made) if loop else trim(through(made, high(45)))
        weigh = lambda: loudness(made, whole=True) if loop else loudness(made, 0.2)
        # A tap lives by its first milliseconds: rather a little quiet than flattened
        made = limit(made * min(10 ** ((wanted - weigh()) / 20), 1.1 / np.abs(made).max()))
        file = f'{name}-{take + 1}.ogg' if variants > 1 else f'{name}.ogg'
        write(f'../../assets/Sounds/Clips/{file}', made, 4)
        entry = {'file': file, 'seconds': round(len(made) / RATE, 3), 'lufs': round(float(weigh()), 1)}
        if loop:
            entry['loop'] = [0, len(made)]
        else:
            entry['moment'] = loudest(made)
        files.append(entry)
    return name, {'group': group, 'volume': volume, 'variants': files}


def from_quietest(made):
    """The same loop begun where least is heard: the codec knows nothing of a seam and leaves a trace of it."""
    width = samples(0.05)
    power = np.cumsum(np.pad(made ** 2, (0, width), 'wrap'))
    return np.roll(made, -int(np.argmin(power[width:] - power[:-width]) + width // 2))


def loudest(made):
    """Where the loudest 60 milliseconds begin: what should fall together with the blow one sees."""
    power = np.cumsum(np.concatenate(([0], made ** 2)))
    width = samples(0.06)
    return round(float(np.argmax(power[width:] - power[:-width]) / RATE), 2)


def record(sounds):
    """Adds sounds to sounds.json and keeps what else stands there."""
    path = 'sounds.json'
    known = json.load(open(path)) if os.path.exists(path) else {}
    known.update(sounds)
    names = sorted(known, key=lambda name: (known[name]['group'], name))
    lines = ',\n'.join(f'  {json.dumps(name)}: {json.dumps(known[name])}' for name in names)
    open(path, 'w').write('{\n' + lines + '\n}\n')
    define_all(known)


if __name__ == '__main__':
    os.chdir(os.path.dirname(os.path.abspath(__file__)))
    os.makedirs('../../assets/Sounds/Clips', exist_ok=True)
    with ProcessPoolExecutor(4) as bench:
        record(dict(bench.map(make, sys.argv[1:] or RECIPES)))
