#!/usr/bin/env python3
"""A second start of the game hands its link to the open one, which takes it and nothing else, and ends well: second_start_test.py GAME"""
import fcntl
import os
import pathlib
import socket
import subprocess
import sys
import tempfile
import time

with tempfile.TemporaryDirectory() as folder:
    data = pathlib.Path(folder, 'a long name ' * 12)
    environment = {'HOME': folder, 'MOZZLES_DATA': str(data), 'MOZZLES_SCENE': 'ScLoginAccess', 'SDL_VIDEODRIVER': 'dummy', 'SDL_AUDIODRIVER': 'dummy'}
    data.mkdir()
    closing = os.open(data, os.O_RDONLY)                   # a game that was left a moment ago
    fcntl.flock(closing, fcntl.LOCK_EX)
    first = subprocess.Popen([sys.argv[1]], env=environment, stderr=subprocess.PIPE, text=True, errors='replace')
    time.sleep(1)
    os.close(closing)
    try:
        next(line for line in first.stderr if 'Deep link initialize' in line)
        os.chdir(data)
        for hostile in b'', b'no link', b'://', b'\xff\0\n' * 99, b'game://long/' + b'a' * 60000:
            socket.socket(socket.AF_UNIX, socket.SOCK_DGRAM).sendto(hostile, '.open')
        second = subprocess.run([sys.argv[1], 'game://from/outside'], env=environment, timeout=60)
        assert second.returncode == 0, second
        told = next(line for line in first.stderr if 'Deep link activated' in line)
        assert told.endswith('url game://from/outside\n'), told
    finally:
        first.terminate()
    first.communicate()
    assert first.returncode == 0 and not os.path.exists('.open'), first
