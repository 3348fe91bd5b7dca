/*
 * Logs the readable name of a type whose instance is made again after its release.
 */
#include "settings/SingleInstance.h"

#include <cxxabi.h>

#include <cstdlib>
#include <memory>

#include "sys/Log.h"

void logLateInstance (const std::type_info& type)
{
    // The demangled name comes from malloc, hence free; null on failure, and the raw name is used.
    const std::unique_ptr<char, decltype (&std::free)> name (abi::__cxa_demangle (type.name(), nullptr, nullptr, nullptr), &std::free);
    sys::logError (std::string ("made anew after its release: ") + (name != nullptr ? name.get() : type.name()));
}
