/*
 * Packs and unpacks gzip texts in memory with zlib and writes zip files with libzip, reporting
 * failures as FileError.
 */
#include "engine/base/Archives.h"
#include <zip.h>
#include <zlib.h>

namespace Archives {
Bytes Gzip(std::string_view text)
{
    z_stream z{};
    // 15 is the largest window, and 16 more asks zlib for a gzip header and trailer.
    if (deflateInit2(&z, Z_DEFAULT_COMPRESSION, Z_DEFLATED, 15 + 16, 8, Z_DEFAULT_STRATEGY) != Z_OK) throw FileError("can't compress");
    Bytes out(deflateBound(&z, uLong(text.size())) + 32);
    z.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(text.data()));
    z.avail_in = uInt(text.size());
    z.next_out = out.data();
    z.avail_out = uInt(out.size());
    // deflateBound leaves room for the whole result, so a single call must reach the end.
    int done = deflate(&z, Z_FINISH);
    out.resize(z.total_out);
    deflateEnd(&z);
    if (done != Z_STREAM_END) throw FileError("can't compress");
    return out;
}
std::string FromGzip(const Bytes& bytes)
{
    z_stream z{};
    if (inflateInit2(&z, 15 + 16) != Z_OK) throw FileError("can't unpack");
    z.next_in = const_cast<Bytef*>(bytes.data());
    z.avail_in = uInt(bytes.size());
    std::string out;
    char part[65536];
    int done;
    do {
        z.next_out = reinterpret_cast<Bytef*>(part);
        z.avail_out = sizeof part;
        // Cut-off input ends the loop with Z_BUF_ERROR once no progress is possible, and so throws
        // below.
        done = inflate(&z, Z_NO_FLUSH);
        out.append(part, sizeof part - z.avail_out);
    } while (done == Z_OK);
    inflateEnd(&z);
    if (done != Z_STREAM_END) throw FileError("not a gzip text");
    return out;
}
void Zip(const std::vector<Entry>& entries, const Files::Path& archive)
{
    int e = 0;
    auto* z = zip_open(archive.c_str(), ZIP_CREATE | ZIP_TRUNCATE, &e);
    if (!z) throw FileError("can't make the archive " + archive.string());
    for (auto& entry : entries) {
        auto* source = zip_source_file(z, entry.file.c_str(), 0, 0);
        if (!source || zip_file_add(z, entry.name.c_str(), source, ZIP_FL_OVERWRITE | ZIP_FL_ENC_UTF_8) < 0) {
            // Only a successful zip_file_add takes over the source.
            if (source) zip_source_free(source);
            zip_discard(z);
            throw FileError("can't pack " + entry.file.string());
        }
    }
    // The files are read only now, so they must exist until here. A failed zip_close keeps z open,
    // so its message can be read before the discard.
    if (zip_close(z) != 0) { std::string why = zip_strerror(z); zip_discard(z); throw FileError("can't write the archive " + archive.string() + ": " + why); }
}
}
