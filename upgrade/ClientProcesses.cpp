/*
 * Finds the client's processes and waits for them, ends them or starts the client again.
 * findClients() takes a snapshot by name, and waitForClients() and killClients() work on that
 * snapshot alone, so a process started later needs a new search.
 */
#include "ClientProcesses.h"

#include "UpgradeLog.h"

using namespace std::chrono_literals;

Clients findClients (const UpgradeParams& params)
{
    // A name without a running process keeps an entry with an empty list, which counts as ended
    // below.
    Clients clients;
    for (auto& name : params.processNames)
        clients[name] = sys::findProcesses (name, params.clientPath.parent_path());
    return clients;
}

static bool waitForProcessExit (const std::string& name, const std::vector<sys::Process>& processes)
{
    writeLog ("wait for process exit: " + name);
    for (auto& process : processes)
    {
        // The 15 seconds count for each process in turn, so two slow ones can take almost 30. The
        // first timeout gives up on the rest of this name.
        if (! sys::waitForEnd (process.id, 15000ms))
        {
            writeLog ("timeout, client no signal");
            return false;
        }
        writeLog ("signal : process exit");
    }
    writeLog (name + ": not exist");
    return true;
}

bool waitForClients (const Clients& clients)
{
    bool all = true;
    // Goes on after a name that failed, so that the log tells about each of them.
    for (auto& [name, processes] : clients)
        if (! waitForProcessExit (name, processes))
        {
            writeLog (name + " exit fail!");
            all = false;
        }
    return all;
}

bool killClients (const Clients& clients)
{
    bool all = true;
    for (auto& [name, processes] : clients)
        for (auto& process : processes)
            if (! sys::endProcess (process.id, 5000ms))     // it may still write its user's files
            {
                writeLog ("err : kill process. [" + name + "]");
                all = false;
            }
    return all;
}

bool openClient (const UpgradeParams& params)
{
    writeLog ("opening client:" + params.clientPath.string());
    std::error_code error;
    // An error here is ignored, and the start is tried all the same.
    std::filesystem::current_path (params.clientPath.parent_path(), error);     // the folder that was there has gone
    if (sys::startProgram (params.clientPath, {}))
        return true;
    writeLog ("fail to open client");
    return false;
}
