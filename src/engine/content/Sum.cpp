/*
 * Evaluates small arithmetic sums over named numbers and fills placeholders in texts. A reader
 * moves one cursor through the text by recursive descent: sums call products, products call single
 * operands, and a bracket or function argument leads back to sums. Errors leave as ContentError.
 * Filling is separate from this and computes nothing; it replaces parameter names in braces by
 * their values.
 */
#include "engine/content/Sum.h"
#include "engine/content/Content.h"
#include <cmath>
#include <sstream>

namespace {
class Reader {
public:
    Reader(const std::string& text, const Parameters& p) : at(text.c_str()), parameters(p) {}
    double Whole()
    {
        // Whatever the sum leaves over, apart from blanks, is an error: "2 3" reads 2 and then
        // fails at "3".
        double v = Add();
        Blank();
        if (*at) Fail("cannot read \"" + std::string(at) + "\" in a sum");
        return v;
    }
private:
    // Points into the caller's text, which must outlive the reader.
    const char* at;
    const Parameters& parameters;
    [[noreturn]] static void Fail(const std::string& what) { throw ContentError(what); }
    void Blank() { while (*at == ' ') ++at; }
    bool Take(char c) { Blank(); if (*at != c) return false; ++at; return true; }
    double Add() { double v = Times(); for (;;) if (Take('+')) v += Times(); else if (Take('-')) v -= Times(); else return v; }
    // Works from left to right, so 8/4/2 is 1. Division by zero isn't refused here and gives
    // infinity or NaN.
    double Times() { double v = One(); for (;;) if (Take('*')) v *= One(); else if (Take('/')) v /= One(); else return v; }
    double One()
    {
        if (Take('-')) return -One();
        if (Take('(')) { double v = Add(); if (!Take(')')) Fail("a ) is missing in a sum"); return v; }
        Blank();
        // strtod reads exponents too: "2e3" is 2000.
        if (std::isdigit(*at) || *at == '.') { char* end; double v = std::strtod(at, &end); at = end; return v; }
        std::string name;
        while (std::isalnum(*at) || *at == '_') name += *at++;
        if (Take('(')) return Function(name);
        auto f = parameters.find(name);
        if (f == parameters.end()) Fail("unknown parameter \"" + name + "\"");
        return f->second;
    }
    double Function(const std::string& name)
    {
        // A second argument that is left out counts as 0, so pow(5) is 1.
        double a = Add(), b = Take(',') ? Add() : 0;
        if (!Take(')')) Fail("a ) is missing in a sum");
        if (name == "log10") return std::log10(a);
        if (name == "pow") return std::pow(a, b);
        if (name == "min") return std::min(a, b);
        if (name == "max") return std::max(a, b);
        if (name == "floor") return std::floor(a);
        if (name == "mod") return std::fmod(a, b);
        Fail("unknown function \"" + name + "\"");
    }
};
}
double Sum(const std::string& text, const Parameters& parameters) { return Reader(text, parameters).Whole(); }

static std::string Number(double v)
{
    // Streams write six significant digits by default: 3.0 becomes "3" and 1234567 becomes
    // "1.23457e+06".
    std::ostringstream s;
    s << v;
    return s.str();
}
std::string Filled(std::string text, const Parameters& parameters)
{
    for (auto& [name, v] : parameters) {
        // The number put in has no braces, so each round removes one placeholder and the loop
        // ends.
        for (size_t at; (at = text.find("{" + name + "}")) != std::string::npos;) text.replace(at, name.size() + 2, Number(v));
        // Pads to two digits: 7 becomes "07" and 12 stays "12".
        for (size_t at; (at = text.find("{" + name + ":00}")) != std::string::npos;) text.replace(at, name.size() + 5, (v < 10 ? "0" : "") + Number(v));
    }
    return text;
}
