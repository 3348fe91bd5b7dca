#include "pages/network/NetDiagnosis.h"

#include "data/account/CUserMgr.h"
#include "mdlink/mdlink.h"
#include "mdlink/usage.h"
#include "pages/network/NetProbe.h"
#include "settings/Constants.h"
#include "settings/ReadJson.h"
#include "sys/Files.h"
#include "sys/Machine.h"
#include "sys/Zone.h"                               // this library is part of the main program only

using namespace std::chrono_literals;

static constexpr int pingsEach = 10, pingPause = 200, pingLimit = 2000, dnsLimit = 1000;
static constexpr auto serverTimeLimit = 10s;

NetDiagnosis::Options NetDiagnosis::Options::fromSettings()
{
    const auto list = [] (const char* name)
    {
        std::vector<std::string> texts;
        const auto json = parseJson (juce::String (sys::setting (name)));
        for (int i = 0; i < json.size(); ++i)
            texts.push_back (json[i].toString().toStdString());
        return texts;
    };
    return { 200, list ("diagnosisHosts"), list ("diagnosisDomains"), sys::setting ("diagnosisDnsServer") };
}

NetDiagnosis::NetDiagnosis (Options o) : options (std::move (o)) {}

void NetDiagnosis::start (Sink s)
{
    stop();
    sink = std::move (s);
    userId = CUserMgr::getInstance()->getUserId();
    deviceId = CUserMgr::getInstance()->getDeviceId();
    report.clear();
    startTime = juce::Time::currentTimeMillis();
    running = true;
    worker = std::thread ([this] { run(); });
}

void NetDiagnosis::stop()
{
    {
        const std::lock_guard guard (lock);
        running = false;
    }
    changed.notify_all();
    if (worker.joinable())
        worker.join();
}

void NetDiagnosis::run()
{
    for (const auto section : { &NetDiagnosis::reportStart, &NetDiagnosis::reportPing, &NetDiagnosis::reportDns,
                                &NetDiagnosis::reportUser, &NetDiagnosis::reportSystem, &NetDiagnosis::reportEnd })
        if (! (this->*section)())
            return;
}

bool NetDiagnosis::pause (int milliseconds)
{
    std::unique_lock guard (lock);
    return ! changed.wait_for (guard, std::chrono::milliseconds (milliseconds), [this] { return ! running; });
}

void NetDiagnosis::line (const juce::String& text, bool finished)
{
    sink (text, finished);
    if (finished)
        return;
    const std::lock_guard guard (lock);
    report << text << "\t\n";
}

juce::String NetDiagnosis::getReport()
{
    const std::lock_guard guard (lock);
    return report;
}

void NetDiagnosis::uploadReport (const juce::String& name, const juce::String& text)
{
    if (name.isNotEmpty())
        mdlink::QNdata_upload (name.toStdString(), text.toStdString());
}

//==============================================================================
// The sections

static juce::String timeText (juce::int64 milliseconds)
{
    return juce::Time (milliseconds).formatted ("%Y-%m-%d %H:%M:%S");
}

// The answer may come after the run has ended: it has a place of its own.
juce::String NetDiagnosis::askServerTime()
{
    const auto answer = std::make_shared<std::string>();
    const auto waiting = std::make_shared<std::pair<std::mutex, std::condition_variable>>();
    mdlink::QNdata_getTime ([answer, waiting] (const std::string& text, const std::string&, mdlink::getter_indicator)
    {
        const std::lock_guard guard (waiting->first);
        *answer = text;
        waiting->second.notify_all();
    });

    const auto end = std::chrono::steady_clock::now() + serverTimeLimit;
    std::unique_lock guard (waiting->first);
    while (answer->empty() && std::chrono::steady_clock::now() < end)
    {
        waiting->second.wait_for (guard, 50ms);
        if (! pause (0))
            return {};
    }
    return answer->empty() ? juce::String() : timeText (juce::String (*answer).getLargeIntValue() * 1000);
}

bool NetDiagnosis::reportStart()
{
    if (! pause (options.delay))
        return false;
    const int hours = sys::machineZoneMinutes / 60;
    line (L"开始诊断");
    line (juce::String (L"客户端时间:") + timeText (juce::Time::currentTimeMillis()) + L" 时区：UTC" + (hours > 0 ? "+" : "") + juce::String (hours));
    line (juce::String (L"服务端时间:") + askServerTime() + L" 时区：UTC+8");
    return pause (0);
}

bool NetDiagnosis::reportPing()
{
    line ("\n****ping****");
    NetProbe probe (true);
    probe.isWanted = [this] { return pause (0); };
    for (auto& host : options.hosts)
    {
        probe.startHost();
        line (juce::String ("\nstart ping ") + host + "....");
        for (int i = 0; i < pingsEach; ++i)
        {
            if (! pause (pingPause))
                return false;
            NetProbe::Reply reply;
            const int result = probe.ping (host, reply, pingLimit);
            if (result == NetProbe::success)
                line (juce::String (reply.dataBytes) + " bytes from " + host + ": icmp_seq=" + juce::String (reply.sequence)
                      + " ttl=" + juce::String (reply.timeToLive) + " time=" + juce::String (reply.roundTrip) + "ms");
            else
                line (juce::String ("ping ") + host + (result == NetProbe::timedOut ? " time out" : " failed"));
        }
    }
    return true;
}

bool NetDiagnosis::reportDns()
{
    line (L"\n****域名解析****");
    NetProbe probe (false);
    probe.isWanted = [this] { return pause (0); };
    for (auto& domain : options.domains)
    {
        line (juce::String ("\nQuery:") + domain);
        line ("system dns server");
        if (! pause (options.delay))
            return false;
        std::vector<std::string> addresses, names;
        int elapsed = 0;
        const int result = probe.queryDns (options.dnsServer, domain, addresses, names, dnsLimit, elapsed);
        if (result == NetProbe::success)
        {
            line ("Query time:" + juce::String (elapsed) + "ms");
            for (auto& address : addresses)
                line (address);
        }
        else
            line (result == NetProbe::timedOut ? "DNS request time out" : "Failed to initialize socket");
    }
    return true;
}

bool NetDiagnosis::reportUser()
{
    if (! pause (options.delay))
        return false;
    line (L"\n****用户信息****");
    line (juce::String (L"用户ID:") + (userId.isEmpty() ? juce::String (L"未登录") : userId == "0" ? juce::String (L"游客") : userId));
    line ("Device ID:" + deviceId);
    line (juce::String (L"DNS服务地址:") + options.dnsServer);
    return true;
}

bool NetDiagnosis::reportSystem()
{
    if (! pause (options.delay))
        return false;
    line (L"\n****系统信息****");
    line (juce::String (L"操作系统:") + sys::systemName());
    line (juce::String (L"操作系统位数:") + (juce::SystemStats::isOperatingSystem64Bit() ? L"64位" : L"32位"));
    line (juce::String (L"程序版本:") + PROGRAM_VERSION);
    line (juce::String (L"Build号:") + juce::String (PROGRAM_VERSION).fromLastOccurrenceOf (".", false, false));
    return true;
}

bool NetDiagnosis::reportEnd()
{
    if (! pause (options.delay))
        return false;
    line (L"\n****诊断结束****");
    line (juce::String (L"检测用时:") + juce::String ((juce::Time::currentTimeMillis() - startTime) / 1000) + L"秒");
    detectionNumber = juce::Uuid().toString();
    line (juce::String (L"检测号:") + detectionNumber);
    line ({}, true);
    return true;
}
