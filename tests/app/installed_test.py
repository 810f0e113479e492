#!/usr/bin/env python3
"""The installed game plays wherever its folder has been moved to, far from the project, and keeps what it knows in the child's
home. Without its files it says so: installed_test.py BUILD_FOLDER"""
import pathlib
import subprocess
import sys
import tempfile

with tempfile.TemporaryDirectory() as folder:
    place = pathlib.Path(folder)
    elsewhere = place / 'elsewhere'
    elsewhere.mkdir()
    subprocess.run(['cmake', '--install', sys.argv[1], '--prefix', place / 'given'], stdout=subprocess.DEVNULL, check=True)
    (place / 'given').rename(place / 'moved')

    environment = {'HOME': place / 'home', 'MOZZLES_ASSETS': '', 'MOZZLES_DATA': '', 'XDG_DATA_HOME': '', 'MOZZLES_PICTURE': 'seen.png'}
    play = lambda: subprocess.run([place / 'moved/bin/mozzles'], cwd=elsewhere, env=environment, capture_output=True, text=True)
    played = play()
    assert played.returncode == 0 and 'Error' not in played.stderr, played
    assert [file.name for file in elsewhere.iterdir()] == ['seen.png'] and (place / 'home/.local/share/mozzles/data').is_dir()

    (place / 'moved/share').rename(place / 'lost')
    played = play()
    assert played.returncode == 1 and f'there is no folder {place}/moved/share' in played.stderr, played
