// Indicators of 500 stocks with 1,000 bars each, ten times: the formula engine beside plain loops and TA-Lib.
// All read the same bars, which stand in memory before the clock starts.

#include <algorithm>
#include <chrono>
#include <cmath>
#include <cstdio>
#include <functional>
#include <random>
#include <string>
#include <thread>
#include <vector>

#include "Goals.h"
#include "data/formula/CFormulaRunner.h"
#include "ta_libc.h"

namespace {

// The results are compared from bar 300 on: the averages that reach back without end start
// differently in TA-Lib, and that difference has to fade first. The number of threads is also
// written out in the table's heading and in a goal's name.
constexpr int stocks = 500, rounds = 10, bars = 1000, settled = 300, threads = 8, repeats = 5;

using Bars = std::shared_ptr<const FormulaBars>;
using Output = std::vector<std::vector<double>>;             // a line each; rivals write from their first value on

std::vector<Bars> makeBars()
{
    // The fixed seed gives every run the same prices.
    std::mt19937 random (1);
    std::normal_distribution<double> change (0.0005, 0.02);
    std::uniform_real_distribution<double> part (0.0, 1.0);
    // Rounds to two decimals and never goes below 0.01, so no price becomes zero or negative.
    const auto cents = [] (double price) { return std::max (0.01, std::round (price * 100.0) / 100.0); };

    std::vector<Bars> all;
    for (int stock = 0; stock < stocks; ++stock)
    {
        auto made = std::make_shared<FormulaBars>();
        double before = 5 + 50 * part (random);
        for (int i = 0; i < bars; ++i)
        {
            const double open = cents (before * (1 + change (random) / 4)), close = cents (before * (1 + change (random)));
            // Open and close are already rounded, and rounding keeps the order, so the high is
            // never below either of them and the low never above.
            const double high = cents (std::max (open, close) * (1 + part (random) / 100));
            const double low = cents (std::min (open, close) * (1 - part (random) / 100)), volume = std::floor (1e6 * (0.5 + part (random)));
            // The order has to be that of the columns in FormulaBars, since the loop below stores
            // by position and the readers ask by name.
            const double values[] = { open, high, low, close, volume, volume * close };
            for (size_t k = 0; k < FormulaBars::columns; ++k)
                made->values[k].push_back (values[k]);
            made->time.push_back (1'600'000'000 + 86'400LL * i);
            before = close;
        }
        all.push_back (made);
    }
    return all;
}

//==============================================================================
// The loops that a programmer would write for one indicator.

void averageLoop (const double* x, double* out, int n)
{
    // A running sum, so a bar costs the same for any n. With n = 20, bar 20 adds x[20] and drops
    // x[0], which leaves bars 1 to 20. The first average is written at bar 19; the places before
    // it are left alone.
    double sum = 0;
    for (int i = 0; i < bars; ++i)
    {
        sum += x[i];
        if (i >= n)
            sum -= x[i - n];
        if (i >= n - 1)
            out[i] = sum / n;
    }
}

void exponentialLoop (const double* x, double* out, int n)
{
    // For n = 20 the newest value weighs 2/21. Starting y at x[0] makes bar 0 its own average.
    const double a = 2.0 / (n + 1);
    double y = x[0];
    for (int i = 0; i < bars; ++i)
        out[i] = y += a * (x[i] - y);
}

void macdLoop (const FormulaBars& b, Output& out)
{
    const double* c = b.column (FormulaBars::close);
    // fast and slow start equal, so the first difference is 0, and 0 is also the right start for
    // its average.
    double fast = c[0], slow = c[0], signal = 0;
    for (int i = 0; i < bars; ++i)
    {
        // The weights 2 / (n + 1) for 12, 26 and 9 bars, as in exponentialLoop().
        fast += 2.0 / 13 * (c[i] - fast);
        slow += 2.0 / 27 * (c[i] - slow);
        const double dif = fast - slow;
        signal += 2.0 / 10 * (dif - signal);
        out[0][size_t (i)] = dif;
        out[1][size_t (i)] = signal;
        out[2][size_t (i)] = 2 * (dif - signal);
    }
}

void kdjLoop (const FormulaBars& b, Output& out)
{
    const double* high = b.column (FormulaBars::high);
    const double* low = b.column (FormulaBars::low);
    const double* close = b.column (FormulaBars::close);
    double k = 0, d = 0;
    for (int i = 0; i < bars; ++i)
    {
        double highest = high[i], lowest = low[i];
        // Together with bar i itself this looks at nine bars, or at fewer near the start. A window
        // of nine is short enough to be read again for each bar.
        for (int j = std::max (0, i - 8); j < i; ++j)
        {
            highest = std::max (highest, high[j]);
            lowest = std::min (lowest, low[j]);
        }
        // Without a range between high and low there is nothing to divide by, and the value is 0.
        const double rsv = highest > lowest ? (close[i] - lowest) / (highest - lowest) * 100 : 0;
        // This is SMA(X,3,1) of the formula: two thirds of the old value and one third of the new,
        // starting with the first value itself.
        k = i == 0 ? rsv : (2 * k + rsv) / 3;
        d = i <= 1 ? k : (2 * d + k) / 3;            // begins with the first valid value of K
        out[0][size_t (i)] = k;
        out[1][size_t (i)] = d;
        out[2][size_t (i)] = 3 * k - 2 * d;
    }
}

void bollLoop (const FormulaBars& b, Output& out)
{
    constexpr int n = 20;
    const double* c = b.column (FormulaBars::close);
    double sum = 0, squares = 0;
    for (int i = 0; i < bars; ++i)
    {
        sum += c[i];
        squares += c[i] * c[i];
        // The bar that leaves the window must go from both sums, or mean and spread would belong
        // to different bars.
        if (i >= n)
        {
            sum -= c[i - n];
            squares -= c[i - n] * c[i - n];
        }
        if (i < n - 1)
            continue;
        // The squared distances from the mean add up to squares - sum * mean: for 1 and 3 that is
        // 10 - 4 * 2 = 2. Division by n - 1 gives the sample's variance. For equal prices rounding
        // can push the difference just below 0, and the root would then be no number; hence the
        // max.
        const double mean = sum / n, width = 2 * std::sqrt (std::max (0.0, squares - sum * mean) / (n - 1));
        out[0][size_t (i)] = mean;
        out[1][size_t (i)] = mean + width;
        out[2][size_t (i)] = mean - width;
    }
}

void rsiLoop (const FormulaBars& b, Output& out)
{
    constexpr double n = 14;
    const double* c = b.column (FormulaBars::close);
    double up = 0, all = 0;
    // Starts at bar 1, as a change needs the bar before. Place 0 is not written.
    for (int i = 1; i < bars; ++i)
    {
        const double change = c[i] - c[i - 1], rise = std::max (change, 0.0);
        // The first change starts the average; after that the old value weighs 13/14 and the new
        // one 1/14.
        up = i == 1 ? rise : ((n - 1) * up + rise) / n;
        all = i == 1 ? std::abs (change) : ((n - 1) * all + std::abs (change)) / n;
        // Rises of 0.3 among changes of 0.4 give 75. While the price has not moved there is
        // nothing to divide by, and the result is 0.
        out[0][size_t (i)] = all > 1e-6 ? up / all * 100 : 0;
    }
}

void screenLoop (const FormulaBars& b, Output& out)
{
    const double* c = b.column (FormulaBars::close);
    const double* v = b.column (FormulaBars::volume);
    double five = 0, ten = 0, volumes = 0, fiveBefore = 0, tenBefore = 0;
    for (int i = 0; i < bars; ++i)
    {
        // Adds the new bar and takes off the one that leaves in one step; until the window is full
        // nothing leaves.
        five += c[i] - (i >= 5 ? c[i - 5] : 0);
        ten += c[i] - (i >= 10 ? c[i - 10] : 0);
        volumes += v[i] - (i >= 5 ? v[i - 5] : 0);
        const double a = five / 5, m = ten / 10;
        // A crossing needs yesterday's average of ten bars, which is complete from bar 9 on, so
        // bar 10 is the first that can count. The same check comes first in the chain and keeps
        // c[i - 1] inside the array.
        out[0][size_t (i)] = i >= 10 && fiveBefore < tenBefore && a >= m && v[i] > volumes / 5 * 1.2 && c[i] > c[i - 1] ? 1 : 0;
        fiveBefore = a;
        tenBefore = m;
    }
}

//==============================================================================
struct Indicator
{
    const char* name;
    // The number of results that are compared, and the size of Output. Names set with ":=" in a
    // formula, such as RSV, are steps on the way and do not count.
    int lines;
    const char* formula;
    // Writes each value at its own bar's index, whereas talib below puts its first value at index
    // 0.
    std::function<void (const FormulaBars&, Output&)> loop;
    std::function<int (const FormulaBars&, Output&)> talib;         // gives the bar of its first value
};

double* line (Output& out, size_t i)                         { return out[i].data(); }

const std::vector<Indicator>& indicators()
{
    using B = FormulaBars;
    // The outputs of a formula, of its loop and of its TA-Lib call must come in the same order,
    // because agree() compares them by position.
    static const std::vector<Indicator> all {
        { "MA", 1, "M:MA(C,20);",
          [] (const B& b, Output& out) { averageLoop (b.column (B::close), line (out, 0), 20); },
          [] (const B& b, Output& out) { int from, n; TA_SMA (0, bars - 1, b.column (B::close), 20, &from, &n, line (out, 0)); return from; } },
        { "EMA", 1, "E:EMA(C,20);",
          [] (const B& b, Output& out) { exponentialLoop (b.column (B::close), line (out, 0), 20); },
          [] (const B& b, Output& out) { int from, n; TA_EMA (0, bars - 1, b.column (B::close), 20, &from, &n, line (out, 0)); return from; } },
        { "MACD", 3, "DIF:EMA(C,12)-EMA(C,26); DEA:EMA(DIF,9); MACD:2*(DIF-DEA);",
          macdLoop,
          [] (const B& b, Output& out)
          {
              int from, n;
              TA_MACD (0, bars - 1, b.column (B::close), 12, 26, 9, &from, &n, line (out, 0), line (out, 1), line (out, 2));
              // TA-Lib gives the plain difference as its third line; the formula doubles it.
              for (int i = 0; i < n; ++i)
                  out[2][size_t (i)] *= 2;
              return from;
          } },
        { "KDJ", 3, "RSV:=(C-LLV(L,9))/(HHV(H,9)-LLV(L,9))*100; K:SMA(RSV,3,1); D:SMA(K,3,1); J:3*K-2*D;",
          kdjLoop,
          [] (const B& b, Output& out)
          {
              int from, n;
              // SMA(X,3,1) gives the newest value a third. An exponential average over 5 bars does
              // the same, 2 / (5 + 1), which is why 5 stands here and not 3.
              TA_STOCH (0, bars - 1, b.column (B::high), b.column (B::low), b.column (B::close), 9, 5, TA_MAType_EMA, 5, TA_MAType_EMA,
                        &from, &n, line (out, 0), line (out, 1));
              // TA-Lib gives only K and D here, so J is worked out from them, within the time
              // measured.
              for (size_t i = 0; i < size_t (n); ++i)
                  out[2][i] = 3 * out[0][i] - 2 * out[1][i];
              return from;
          } },
        { "BOLL", 3, "MID:MA(C,20); UP:MID+2*STD(C,20); LOW1:MID-2*STD(C,20);",
          bollLoop,
          [] (const B& b, Output& out)
          {
              int from, n;
              // TA-Lib divides the variance by 20, the formula by 19. Widening the bands by the
              // root of 20/19 makes up for it: about 2.05 deviations instead of 2.
              const double width = 2 * std::sqrt (20.0 / 19.0);
              TA_BBANDS (0, bars - 1, b.column (B::close), 20, width, width, TA_MAType_SMA, &from, &n, line (out, 1), line (out, 0), line (out, 2));
              return from;
          } },
        { "RSI", 1, "LC:=REF(C,1); RSI:SMA(MAX(C-LC,0),14,1)/SMA(ABS(C-LC),14,1)*100;",
          rsiLoop,
          [] (const B& b, Output& out) { int from, n; TA_RSI (0, bars - 1, b.column (B::close), 14, &from, &n, line (out, 0)); return from; } },
        { "screen", 1, "X:CROSS(MA(C,5),MA(C,10)) AND V>MA(V,5)*1.2 AND C>REF(C,1);",
          screenLoop,
          [] (const B& b, Output& out)
          {
              // Kept from call to call, so that only the first call on a thread pays for the
              // memory.
              static thread_local std::vector<double> five (bars), ten (bars), volume (bars);
              int from, n;
              const double* c = b.column (B::close);
              const double* v = b.column (B::volume);
              // All three averages start at bar 9, though those over five bars could start sooner.
              // So index k means bar k + 9 in each of them, and they can be compared directly.
              TA_SMA (9, bars - 1, c, 5, &from, &n, five.data());
              TA_SMA (9, bars - 1, c, 10, &from, &n, ten.data());
              TA_SMA (9, bars - 1, v, 5, &from, &n, volume.data());
              // Index 0 has no day before it to cross from and is not written. The first decision,
              // at index 1, is for bar 10, as in screenLoop().
              for (int i = 1; i < n; ++i)
              {
                  const auto k = size_t (i);
                  out[0][k] = five[k - 1] < ten[k - 1] && five[k] >= ten[k] && v[i + 9] > volume[k] * 1.2 && c[i + 9] > c[i + 8] ? 1 : 0;
              }
              return 9;
          } }
    };
    return all;
}

std::shared_ptr<const FormulaProgram> compile (const Indicator& one)
{
    CIndicator formula;
    formula.setSourceText (one.formula);
    // Anything but 0 is an error. It ends the whole program, as a table without this indicator
    // could not be compared.
    if (const int error = formula.compile (nullptr, nullptr, nullptr))
    {
        std::printf ("%s does not compile: %d\n", one.name, error);
        std::exit (1);
    }
    return formula.getProgram();
}

// The three must agree, else their times mean nothing.
bool agree (const Indicator& one, const FormulaBars& given, const CResults& results)
{
    // The copy is made while everything is still 0, so places that a rival does not write hold 0.
    Output loop (size_t (one.lines), std::vector<double> (bars)), talib = loop;
    one.loop (given, loop);
    const int from = one.talib (given, talib);
    for (size_t k = 0; k < size_t (one.lines); ++k)
        for (int i = settled; i < bars; ++i)
        {
            // Turns a bar into TA-Lib's index: for the screen, which starts at bar 9, bar 300 is
            // found at 291.
            const double value = results[k].line->values->at (i), plain = loop[k][size_t (i)], theirs = talib[k][size_t (i - from)];
            // Differences are measured against the value's size, but at least against 0.001;
            // otherwise a value near 0, as when MACD changes its sign, would fail over mere
            // rounding.
            const double size = std::max (std::abs (plain), 1e-3);
            // The loop calculates as the engine does and has to match to a millionth. TA-Lib
            // begins its averages in another way and is allowed a thousandth.
            if (std::abs (value - plain) > 1e-6 * size || std::abs (value - theirs) > 1e-3 * size)
            {
                std::printf ("%s line %zu bar %d: engine %.9g, loop %.9g, TA-Lib %.9g\n", one.name, k, i, value, plain, theirs);
                return false;
            }
        }
    return true;
}

template <typename Work>
double milliseconds (Work&& work)
{
    // Time on the clock, not processor time, which would add up the work of all threads and hide
    // what they gain.
    const auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double, std::milli> (std::chrono::steady_clock::now() - start).count();
}

// Each thread gets its number.
void onAllThreads (const std::function<void (int)>& work)
{
    std::vector<std::thread> workers;
    // Starting and joining the threads is part of what the caller measures, for the engine and the
    // loops alike. Everything is joined before the return, so work may refer to the caller's
    // variables.
    for (int i = 0; i < threads; ++i)
        workers.emplace_back (work, i);
    for (auto& worker : workers)
        worker.join();
}

void runEngine (CFormulaRunner& runner, const std::shared_ptr<const FormulaProgram>& program, const std::vector<Bars>& all, int first, int step)
{
    for (int round = 0; round < rounds; ++round)
        for (int stock = first; stock < stocks; stock += step)
        {
            runner.setBars (all[size_t (stock)]);
            runner.run (program);
        }
}

// Windows as long as the history so far: each value could cost as many steps as there are bars before it.
double changingWindows()
{
    auto history = std::make_shared<FormulaBars>();
    for (int i = 0; i < 100'000; ++i)
    {
        history->time.push_back (1'000'000'000 + 60LL * i);
        // A slow wave on a slight fall: the highest bar of the history soon stays the first crest,
        // while each trough is a new lowest. Windows with an old extreme and with a fresh one both
        // occur.
        for (size_t k = 0; k < FormulaBars::columns; ++k)
            history->values[k].push_back (20 + double (k) + 5 * std::sin (i * 0.001) - i * 1e-5);
    }
    double slowest = 0;
    for (const char* source : { "X:HHV(H,BARPOS);", "X:LLV(L,BARPOS);", "X:HHVBARS(H,BARPOS);", "X:MA(C,BARPOS);", "X:SUM(V,BARPOS);", "X:COUNT(C>O,BARPOS);", "X:STD(C,BARPOS);" })
    {
        CIndicator formula;
        formula.setSourceText (source);
        formula.compile (nullptr, nullptr, nullptr);
        CFormulaRunner runner;
        runner.setBars (history);
        double best = 1e9;
        for (int i = 0; i < repeats; ++i)
            best = std::min (best, milliseconds ([&] { runner.run (formula); }));
        // A run with an error counts as 1e9 ms, so a formula that stops early misses the aim
        // instead of looking fast.
        std::printf ("%-24s %6.2f ms over 100,000 bars\n", source, runner.getRunError() == 0 ? best : 1e9);
        slowest = std::max (slowest, runner.getRunError() == 0 ? best : 1e9);
    }
    return slowest;
}

}

int main()
{
    // TA-Lib wants this before its first function; TA_Shutdown() below comes after the last one.
    TA_Initialize();
    const auto all = makeBars();
    double engineSum = 0, loopSum = 0, talibSum = 0, threadedSum = 0, threadedLoopSum = 0;
    bool sound = true;

    std::printf ("%d runs of %d bars, milliseconds%38s\n%-8s %10s %10s %10s %10s %10s\n", stocks * rounds, bars, "on 8 threads:", "", "engine", "loops", "TA-Lib", "engine", "loops");
    for (const auto& one : indicators())
    {
        const auto program = compile (one);
        CFormulaRunner runner;
        runner.setBars (all[0]);
        // An untimed run, for the comparison in the next line. The same runner then goes on into
        // the timed rounds.
        runner.run (program);
        // agree() stands left of the &&, so it still runs and prints for later indicators after
        // one has failed.
        sound = agree (one, *all[0], runner.getResults()) && sound;

        // Made once, outside the clock, so the loops and TA-Lib on one thread do not pay for
        // memory.
        Output out (size_t (one.lines), std::vector<double> (bars));
        double engine = 1e9, loop = 1e9, talib = 1e9, threaded = 1e9, threadedLoop = 1e9;
        for (int repeat = 0; repeat < repeats; ++repeat)     // in turns, and the best of each: others use this machine too
        {
            // One runner serves all 5000 runs; only the bars change under it.
            engine = std::min (engine, milliseconds ([&] { runEngine (runner, program, all, 0, 1); }));
            loop = std::min (loop, milliseconds ([&] { for (int r = 0; r < rounds; ++r) for (const auto& b : all) one.loop (*b, out); }));
            talib = std::min (talib, milliseconds ([&] { for (int r = 0; r < rounds; ++r) for (const auto& b : all) one.talib (*b, out); }));
            const auto loops = [&]
            {
                onAllThreads ([&] (int i)
                {
                    // Each thread has its own output, or all would write into the same lines.
                    Output ownOut (size_t (one.lines), std::vector<double> (bars));
                    for (int r = 0; r < rounds; ++r)
                        for (int stock = i; stock < stocks; stock += threads)
                            one.loop (*all[size_t (stock)], ownOut);
                });
            };
            loops();                                         // wakes the cores: whoever came first would pay for it
            threaded = std::min (threaded, milliseconds ([&]
            {
                // A runner holds the bars and results of its run, so each thread makes its own.
                // The compiled program is const and shared by all.
                onAllThreads ([&] (int i) { CFormulaRunner own; runEngine (own, program, all, i, threads); });
            }));
            threadedLoop = std::min (threadedLoop, milliseconds (loops));
        }
        std::printf ("%-8s %10.2f %10.2f %10.2f %10.2f %10.2f\n", one.name, engine, loop, talib, threaded, threadedLoop);
        // Sums of the best times, not averages of ratios: an indicator that takes long weighs more
        // in the goals below.
        engineSum += engine;
        loopSum += loop;
        talibSum += talib;
        threadedSum += threaded;
        threadedLoopSum += threadedLoop;
    }
    std::printf ("%-8s %10.2f %10.2f %10.2f %10.2f %10.2f\n", "sum", engineSum, loopSum, talibSum, threadedSum, threadedLoopSum);
    const double windows = changingWindows();
    TA_Shutdown();

    // A ratio to loops timed in the same rounds, so it depends less on the machine: 300 ms against
    // 200 gives 1.5 and meets the aim of 2.
    goalAtMost ("formula.one-thread", engineSum / loopSum, "x plain loops", 2);
    goalAtMost ("formula.eight-threads", threadedSum / threadedLoopSum, "x plain loops on eight threads", 1.1);
    goalAtMost ("formula.changing-windows", windows, "ms for the slowest over 100,000 bars", 50);
    goalAtMost ("formula.talib", engineSum / talibSum, "x TA-Lib", 1);
    // The exit code tells only whether the results agreed. A missed goal is printed as "short" and
    // still ends with 0.
    return sound ? 0 : 1;
}
