#!/usr/bin/python3 -B
"""Recordings with a fault, each of which has to end the build by name; words that must be heard whole; sounds whose recipe has
changed or gone; and sounds that were being taken over from another copy of the project when the build was ended."""
import importlib.machinery
import importlib.util
import os
import pathlib
import resource
import shutil
import subprocess
import sys
import tempfile

TOOLS = pathlib.Path(__file__).parents[2] / 'tools'
sys.path.insert(0, str(TOOLS))
import numpy as np
from soundkit import forget_changed

loader = importlib.machinery.SourceFileLoader('make_voices', str(TOOLS / 'make-voices'))
voices = importlib.util.module_from_spec(importlib.util.spec_from_loader('make_voices', loader))
loader.exec_module(voices)


def change(path, before, after):
    data = path.read_bytes()
    assert before in data, f'{before} is not in {path}'
    path.write_bytes(data.replace(before, after, 1))


FAULTS = {
    'a damaged recording': (lambda sound, cues: change(sound, sound.read_bytes()[300000:300010], bytes(10)), 'sv.ogg'),
    'half a recording': (lambda sound, cues: sound.write_bytes(sound.read_bytes()[:300000]), 'sv.ogg'),
    'no recording': (lambda sound, cues: sound.unlink(), 'sv.ogg'),
    'no cue sheet': (lambda sound, cues: cues.unlink(), 'sv.txt'),
    'a time beyond the end': (lambda sound, cues: change(cues, b'\t0.', b'\t900.'), 'line 1 of'),
    'a broken line': (lambda sound, cues: change(cues, b'\tBASE/2\t', b' BASE/2 '), 'sv.txt, line 3'),
    'an unknown clip': (lambda sound, cues: change(cues, b'MATH/PLUS', b'MATH/PLUSS'), 'sv.txt, line '),
    'a lost clip': (lambda sound, cues: change(cues, b'BASE/100 CENTAINE', b'BASE/101'), 'sv.txt lacks BASE/100 CENTAINE'),
}
for fault, (make, named) in FAULTS.items():
    with tempfile.TemporaryDirectory() as folder:
        copy = pathlib.Path(folder)
        (copy / 'tools/voices').mkdir(parents=True)
        for file in ('make-voices', 'soundkit.py', 'voices/sv.ogg', 'voices/sv.txt'):
            shutil.copy(TOOLS / file, copy / 'tools' / file)
        make(copy / 'tools/voices/sv.ogg', copy / 'tools/voices/sv.txt')
        made = subprocess.run([copy / 'tools/make-voices', copy / 'made', 'sv'], capture_output=True, text=True)
        assert made.returncode == 1 and named in made.stderr, f'{fault}: {made.returncode}, {made.stderr}'
        assert not list(copy.glob('made/**/*.ogg')), fault

# Words that end in a hiss: neither cut off before it nor with a vowel after it
for language, style, clip, said in (('nb', 'MATH', 'PLUS', 'pluss'), ('nb', 'BASE', '6', 'seks'), ('tr', 'BASE', '8', 'sekiz'),
                                    ('fr', 'LIAISON', '7 LIAISON', 'sept')):
    words, x, rate = voices.recording(language)[style][clip]
    end = voices.trim(x, rate)[0][-rate // 20:]
    assert words == said and np.abs(np.diff(end)).mean() > np.abs(end).mean(), f'the {language} "{said}" does not end where it should'
for language, style, clip, said in (('ja', 'BASE', '2', 'に'), ('it', 'MATH', 'PLUS', 'più')):
    takes = voices.recording(language)[style]
    voices.draw_out(takes)
    words, x, rate = takes[clip]
    assert words == said and len(voices.trim(x, rate)[0]) > 0.28 * rate, f'the {language} "{said}" is over at once'

with tempfile.TemporaryDirectory() as folder:
    place = pathlib.Path(folder)
    forget_changed(folder, {'same': 'drop 260', 'changed': 'drop 260', 'gone': 'drop 260'})
    for name in ('same', 'changed', 'gone', 'foreign'):
        (place / f'{name}.ogg').touch()
    forget_changed(folder, {'same': 'drop 260', 'changed': 'drop 300'})
    left = sorted(file.stem for file in place.glob('*.ogg'))
    assert left == ['foreign', 'same'], left

with tempfile.TemporaryDirectory() as folder:
    kept, taken = pathlib.Path(folder) / 'mozzles-made/Sound', pathlib.Path(folder) / 'build/Sound'
    kept.mkdir(parents=True)
    (kept / 'tune.ogg').write_bytes(bytes(5000))
    command, options = [TOOLS / 'share-made', 'take', taken], {'env': os.environ | {'XDG_CACHE_HOME': folder}, 'stderr': subprocess.DEVNULL}
    ended = subprocess.run(command, **options, preexec_fn=lambda: resource.setrlimit(resource.RLIMIT_FSIZE, (1000, 1000)))
    assert ended.returncode
    subprocess.run(command, **options, check=True)
    assert (taken / 'tune.ogg').stat().st_size == 5000
