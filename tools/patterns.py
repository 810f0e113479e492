"""Pictures that are drawn with letters become PNGs of one pixel a cell."""
import re
import struct
import sys
import zlib


def blocks(file):
    """The palette, then the pictures: blank lines part them."""
    return re.split(r'\n\n+', file.read_text().strip())


def colours(lines):
    return {line[0]: bytes.fromhex(line[2:8] + 'ff') for line in lines}


def png(name, rows, colours):
    if any(len(row) != len(rows[0]) or set(row) - set(colours) for row in rows):
        sys.exit(f'{name}: every row must be as long as the first one, and drawn with the letters at the top of the file\n' + '\n'.join(rows))

    def part(kind, data):
        return struct.pack('>I', len(data)) + kind + data + struct.pack('>I', zlib.crc32(kind + data))
    head = struct.pack('>IIBBBBB', len(rows[0]), len(rows), 8, 6, 0, 0, 0)
    cells = b''.join(b'\0' + b''.join(map(colours.get, row)) for row in rows)
    return b'\x89PNG\r\n\x1a\n' + part(b'IHDR', head) + part(b'IDAT', zlib.compress(cells)) + part(b'IEND', b'')
