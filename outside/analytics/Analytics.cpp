/*
 * Passes each event on to the one receiver that setUp stored, and drops it while there is none;
 * identify and signUp go through track too.
 */
#include "analytics/Analytics.h"

namespace sys::analytics {

static Sink sink;

void setUp (Sink receiver)  { sink = std::move (receiver); }

void track (const std::string& event, const Properties& properties)
{
    if (sink)
        sink (event, properties);
}

void identify (const std::string& deviceId)  { track ("$identify", { { "anonymous_id", deviceId } }); }
void signUp (const std::string& userId)      { track ("$SignUp", { { "login_id", userId } }); }

}
