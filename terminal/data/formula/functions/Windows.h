#pragma once

// Loops over contiguous values that several functions share. `from` is the first valid value, `bars` the end.

namespace formula_windows {

// out[i] = a * x[i] + b * out[i - 1]
void recur (const double* x, double* out, int from, int bars, double a, double b, double before);

// Sum of the last n values times a factor, from bar from + n - 1 on.
void slidingSum (const double* x, double* out, int from, int bars, int n, double factor);

// Sum of squared distances from the mean of the last n values, from bar from + n - 1 on.
void squaredDeviations (const double* x, double* out, int from, int bars, int n);

// Greatest (smallest) of the last n values, of fewer at the start. `other` is room of the same size.
void highest (const double* x, double* out, double* other, int from, int bars, int n);
void lowest (const double* x, double* out, double* other, int from, int bars, int n);

}
