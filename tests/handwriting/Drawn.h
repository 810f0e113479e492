#pragma once
#include "engine/base/Random.h"
#include "handwriting/tracing/KoLetterDraw.h"

// Strokes as a finger draws them on the writing pad
namespace Drawn {
using Points = std::vector<Vector2>;

// Points as the pad takes them: every second frame, at least 0.1 and at most 0.2 apart
inline Points Sampled(const Points& path, float speed)
{
    Points taken{path.front()};
    float way = 0;
    size_t next = 1;
    Vector2 finger = path.front();
    while (next < path.size()) {
        for (way = speed / 30; next < path.size() && way > 0;) {
            float left = Distance(finger, path[next]);
            if (left > way) {
                finger += (path[next] - finger) / left * way;
                way = 0;
            } else {
                finger = path[next++];
                way -= left;
            }
        }
        Vector2 last = taken.back();
        float d = Distance(last, finger);
        if (d <= 0.1f) continue;
        int n = d < 0.2f ? 0 : Floor(d / 0.2f);
        for (int i = 1; i <= n + 1; ++i) taken.push_back((finger * float(i) + last * float(n + 1 - i)) / float(n + 1));
    }
    return taken;
}
// The ways of a finger that writes a glyph so many units high, bent and shaken as children do
inline std::vector<Points> Ways(const std::string& name, float height, Random& random, float wildness = 1)
{
    Veltrix::Duvorov::KoLetterDraw glyph;
    glyph.m_Name = name;
    glyph.LoadLPnt();
    auto some = [&](float most) { return random.Float(-most, most) * wildness; };
    float unit = height / 200, lean = some(0.15f), turn = some(8) * ToRadians, wide = 1 + some(0.15f), bendX = some(0.05f), bendY = some(0.05f), phase = random.Float(0, 6);
    std::vector<Points> strokes;
    for (auto& s : glyph.m_LStroke) {
        Points path;
        for (auto p : s.m_LPntSpline) {
            Vector2 q{(p.x - 128) * unit, (158 - p.y) * unit};
            q = {q.x * wide + q.y * lean + bendX * height * std::sin(phase + 4 * q.y / height), q.y + bendY * height * std::sin(phase + 4 * q.x / height)};
            q = {q.x * std::cos(turn) - q.y * std::sin(turn), q.x * std::sin(turn) + q.y * std::cos(turn)};
            path.push_back(q + Vector2{some(0.008f), some(0.008f)} * height);
        }
        strokes.push_back(path);
    }
    return strokes;
}
inline std::vector<Points> Written(const std::string& name, float height, Random& random, float wildness = 1)
{
    auto strokes = Ways(name, height, random, wildness);
    float speed = random.Float(0.4f, 8);                   // units a second: some take five seconds for an 8
    for (auto& s : strokes) s = Sampled(s, speed);
    return strokes;
}
}
