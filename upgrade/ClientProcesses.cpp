#include "ClientProcesses.h"

#include "UpgradeLog.h"
#include "sys/Processes.h"

using namespace std::chrono_literals;

static bool waitForProcessExit (const std::string& name, const std::filesystem::path& folder)
{
    if (name.empty())
        return false;

    writeLog ("wait for process exit: " + name);
    for (auto& process : sys::findProcesses (name, folder))
    {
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

bool waitForClients (const UpgradeParams& params)
{
    bool all = true;
    for (auto& name : params.processNames)
        if (! waitForProcessExit (name, params.clientPath.parent_path()))
        {
            writeLog (name + " exit fail!");
            all = false;
        }
    return all;
}

bool killClients (const UpgradeParams& params)
{
    bool all = true;
    for (auto& name : params.processNames)
        for (auto& process : sys::findProcesses (name, params.clientPath.parent_path()))
            if (! sys::endProcess (process.id, 5000ms))     // it may still write its user's files
            {
                writeLog ("err : kill process. [" + name + "]");
                all = false;
            }
    return all;
}

bool isClientRunning (const UpgradeParams& params)
{
    return ! sys::findProcesses (params.clientPath.filename().string(), params.clientPath.parent_path()).empty();
}

bool openClient (const UpgradeParams& params)
{
    writeLog ("opening client:" + params.clientPath.string());
    std::error_code error;
    std::filesystem::current_path (params.clientPath.parent_path(), error);     // the folder that was there has gone
    if (sys::startProgram (params.clientPath, {}))
        return true;
    writeLog ("fail to open client");
    return false;
}
