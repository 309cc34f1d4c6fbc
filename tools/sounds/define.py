"""Writes how each sound of sounds.json is played: assets/Sounds/<name>.yaml. What is tuned there by hand would be lost,
so tune it here."""
import json
import os

# A pitch drawn anew hides that a blow was heard before. Voices and whatever has a tune keep theirs.
VARIED = ('steps', 'arms', 'world')
TUNES = ('heal', 'cleanse')
# A greeting at every tap is what players switch off first; and one voice at a time is enough.
RESTS = {'picked': 'Picked', 'attack': 'Crowd', 'hurt': 'Crowd', 'heal': 'Crowd', 'refused': 'Picked', 'lit': 'Flames'}
# These swell before they strike, and are played at the very blow.
STRIKING = ('frost-nova',)
# Groups that lie in the world are heard from their place; the camera of a match hears them nearly whole.
PLACED = ('steps', 'arms', 'skills', 'world', 'voices')


def clip(take):
    moment = f", moment: {take['moment']}" if take.get('moment') else ''
    return f"{{value: Sounds/Clips/{take['file'][:-4]}{moment}}}"


def define(name, sound):
    group, takes = sound['group'], sound['variants']
    lines = ['!SoundEffectDefinition', 'outputMixer: Sounds/Mixer/Effects', f"volume: {sound['volume']}"]
    if len(takes) > 1:
        lines += ['randomizeClips: true', 'clips:'] + [f'- {clip(take)}' for take in takes]
    else:
        lines.append(f'clip: {clip(takes[0])}')
    if group in VARIED and name not in TUNES:
        lines += ['randomizePitch: true', 'randomPitchRange: 0.96 1.04']
    if group in ('voices', 'world') and (occasion := name.split('-')[1]) in RESTS:
        lines.append(f'rest: Sounds/Rests/{RESTS[occasion]}')
    if name in STRIKING:
        lines.append('strikes: true')
    if group in PLACED:
        lines += ['spatialBlend: 0.6', 'distanceRange: 40 90']
    return '\n'.join(lines) + '\n'


def define_all(sounds):
    for name, sound in sounds.items():
        if sound['group'] not in ('music', 'loops'):    # these are played as clips, by whoever keeps them going
            open(f'../../assets/Sounds/{name}.yaml', 'w').write(define(name, sound))


if __name__ == '__main__':
    os.chdir(os.path.dirname(os.path.abspath(__file__)))
    define_all(json.load(open('sounds.json')))
