/*
 * Declares an empty structure, without data or functions of its own.
 */
#pragma once
struct FormulaStorage {};
