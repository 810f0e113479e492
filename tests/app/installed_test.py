#!/usr/bin/env python3
"""The installed game plays wherever its folder has been moved to, far from the project: installed_test.py BUILD_FOLDER"""
import pathlib
import subprocess
import sys
import tempfile

with tempfile.TemporaryDirectory() as folder:
    place = pathlib.Path(folder)
    home = place / 'home'
    home.mkdir()
    subprocess.run(['cmake', '--install', sys.argv[1], '--prefix', place / 'given'], stdout=subprocess.DEVNULL, check=True)
    (place / 'given').rename(place / 'moved')

    played = subprocess.run([place / 'moved/bin/mozzles'], cwd=home, env={'HOME': home, 'MOZZLES_PICTURE': 'seen.png'}, capture_output=True, text=True)
    assert played.returncode == 0 and 'Error' not in played.stderr and (home / 'seen.png').exists(), played
