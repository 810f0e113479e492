#!/usr/bin/env python3
"""Statements that g++ 12 miscompiled, and neighbours of theirs that it gets right."""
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
