#!/usr/bin/env python3
"""Statements that g++ 12 miscompiled and includes that break the order, with neighbours of theirs that are right."""
import pathlib
import subprocess
import tempfile

CHECK = pathlib.Path(__file__).parents[2] / 'tools/check-sources'
WRONG = ['T x = c ? co_await G(T(2)) : T(3);', 'int x = co_await F(c ? T(2) : T(3));', 'int x = co_await Many({T(1), T(2)});',
         'int x = co_await Named(Args{T(1), 3, "a"});', 'co_await Until([t, f] { return t.v == f; });',
         'std::vector<int> a{co_await F(T(2)), co_await F(T(3))};']
RIGHT = ['if (co_await F(T(2)) == 2) { n = 1; }', 'co_await Until([this] { return m_Done; });', 'int x = co_await Text("{a} ? [b]{c}");',
         'co_await Until([&] { return t.v == 3; });  // is it {there}?', 'for (auto& x : list) { co_await F(x); }', 'T a = c ? x : y; co_await F(a);']

with tempfile.TemporaryDirectory() as folder:
    (pathlib.Path(folder) / 'Case.cpp').write_text('\n'.join(WRONG + RIGHT), encoding='utf-8')
    found = subprocess.run([CHECK, folder], capture_output=True, text=True)
lines = [int(line.split(':')[1]) for line in found.stdout.splitlines()]
wanted = [1, 2, 3, 4, 5, 6, 6]
assert found.returncode == 1 and lines == wanted, f'told lines {lines}, wanted {wanted}\n{found.stdout}{found.stderr}'

INCLUDES = ['#include "menus/Late.h"', '#include <SDL.h>', '#include <sys/stat.h>', '#include "engine/Early.h"', '#include "levels/Own.h"', '#include <vector>']
with tempfile.TemporaryDirectory() as folder:
    (pathlib.Path(folder) / 'CMakeLists.txt').write_text('set(ROOMS engine levels menus account family)\n')
    for room in ('engine', 'levels', 'family'):
        (pathlib.Path(folder) / 'src' / room).mkdir(parents=True)
    (pathlib.Path(folder) / 'src/levels/Case.cpp').write_text('\n'.join(INCLUDES))
    (pathlib.Path(folder) / 'src/engine/Case.cpp').write_text('#include <SDL.h>\n#include "levels/Late.h"')
    (pathlib.Path(folder) / 'src/family/Case.cpp').write_text('#include "menus/Shared.h"\n#include "account/School.h"')
    found = subprocess.run([CHECK, pathlib.Path(folder) / 'src'], capture_output=True, text=True)
lines = [line.split(':')[0].split('/')[-2] + line.split(':')[1] for line in found.stdout.splitlines()]
assert found.returncode == 1 and lines == ['engine2', 'family2', 'levels1', 'levels2', 'levels3'], f'{found.stdout}{found.stderr}'
