#pragma once

// What a formula may ask for. Any text may be typed or loaded, so each of these ends in an error, never in a crash.

namespace formula_limits {

constexpr int textBytes = 256 * 1024;           // a source text; the longest useful ones have a few thousand
constexpr int instructions = 64'000;           // the stored form holds 512,000 bytes of 8 each
constexpr int nameBytes = 16;                  // in GBK, where a Chinese character counts two
constexpr int literalBytes = 1000;             // one text constant
constexpr int literals = 65'536;               // their number is an index of 16 bits
constexpr int numberBytes = 1000;              // digits of one number
constexpr int parameters = 16;                 // what the stored form and the parameter panel hold
constexpr int variables = 16'000;              // far below the 16 bits of their index
constexpr int nesting = 1200;                  // brackets and blocks: each level takes stack of the compiling thread
constexpr int loops = 29;                      // nested loops

constexpr int stack = 1024;                    // values waiting for an operator
constexpr int references = 8;                  // formulas within formulas: each level holds its own series
constexpr long long runBytes = 512LL << 20;    // series, texts and drawings of one run
constexpr int textResultBytes = 64 * 1024;     // one text that a run builds
constexpr double runSeconds = 2.0;             // a chart runs its formulas between two paints

}
