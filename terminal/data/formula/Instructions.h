#pragma once

// The instructions that are neither operators nor built-in functions. Stored in formula files: numbers never change.

#include <cstdint>

namespace formula_instructions {

enum Code : std::int32_t
{
    pushNumber = 65,             // float
    pushParameter = 66,          // index
    loadVariable = 67,           // index; A: the subscript stands on the stack
    storeVariable = 68,          // index; A: no output, B: an element, its subscript stands below the value
    reference = 70,              // index of the names, period or field, number of arguments, kind
    pushText = 71,               // index
    pushPercent = 72,            // float
    pushExact = 73,              // index of a text with the digits of a number that a float would change
    jumpIfFalse = 768,           // target
    jump = 769,                  // target
    endRun = 770,
    countUp = 773,               // index
    countDown = 774,
    blockBegin = 786,            // marks do nothing
    blockEnd = 787,
    loopMark = 794,
    breakMark = 797,
    variablesBegin = 819,
    variablesEnd = 820,
    declare = 848,               // index; B: of texts. The size stands on the stack
    fillDeclared = 849,          // index
    overlayField = 864           // DATA2 to DATA10: number - 2, field
};

constexpr bool isMark (std::int32_t code)
{
    return (code >= 784 && code <= 820) || code == 832 || code == 65281;
}

}
