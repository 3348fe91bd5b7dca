// The line to the main program: its commands, and what it is told.

#include <fcntl.h>
#include <sys/mman.h>
#include <unistd.h>

#include <algorithm>
#include <cstring>
#include <utility>

#include "CBrowserHandler.h"

static constexpr int flushInterval = 20;                                                // ms

static std::string valid (const std::string& text)
{
    const std::unique_ptr<char, decltype (&g_free)> whole (g_utf8_make_valid (text.data(), gssize (text.size())), &g_free);
    return whole.get();
}

void CBrowserHandler::announce (std::uint32_t ownWindow)
{
    window = ownWindow;
    SendToParent ("HWND");
}

void CBrowserHandler::SendToParent (const std::string& text)
{
    if (channel == nullptr || window == 0 || text.empty())
        return;

    channel->send ({ messageId, window, text });
    flushChannel();
}

void CBrowserHandler::flushChannel()
{
    if (channel->flush() || std::exchange (isFlushing, true))
        return;

    g_timeout_add (flushInterval, [] (gpointer data) -> gboolean
    {
        auto* self = static_cast<CBrowserHandler*> (data);
        self->isFlushing = ! self->channel->flush();
        return self->isFlushing;
    }, this);
}

void CBrowserHandler::readChannel()
{
    for (auto& record : channel->receive())
        takeCommand (valid (record.text.c_str()));

    if (! channel->isOpen())                                                            // the main program has gone
        gtk_main_quit();
}

// The main program keeps the one log. A page that tries again and again does not fill it.
void CBrowserHandler::refused (const std::string& what)
{
    if (refusals.insert (what).second)
        SendToParent ("refused=" + what);
}

// A new file each time: whoever reads finds the old content or the new one.
void CBrowserHandler::shareUserData()
{
    std::string all;

    for (auto& [key, text] : userData)
        all += text + '\0';

    const int file = ::memfd_create ("user data", MFD_CLOEXEC);

    if (file < 0 || ::write (file, all.data(), all.size()) != ssize_t (all.size()))
        refused ("user data: no memory for it");

    if (userDataFile < 0)
        userDataFile = file;
    else
    {
        ::dup3 (file, userDataFile, O_CLOEXEC);
        ::close (file);
    }
}

struct CBrowserHandler::Command
{
    enum Kind { data, callWithText, call, action };
    const char* key;
    Kind kind;
    const char* function = nullptr;
    void (*run) (CBrowserHandler&, const std::string&) = nullptr;
};

const std::vector<CBrowserHandler::Command>& CBrowserHandler::commands()
{
    using H = CBrowserHandler;
    using T = std::string;

    static const std::vector<Command> all {
        { "qnClientData=", Command::data }, { "qnUserEvent=", Command::data }, { "qnSetBrokerInfo=", Command::data },
        { "qnUserInfo=", Command::data },
        { "qnUser=", Command::action, nullptr, [] (H& h, const T& t)           { h.cookies->enter (t); } },
        { "qnQuotation=", Command::action, nullptr, [] (H& h, const T& t)      { h.sendToPage ({ "getHQdata", "=" + t }); } },
        { "qnCloseBrowser", Command::action, nullptr, [] (H& h, const T&)      { h.closePage(); } },
        { "qnLoadString=", Command::action, nullptr, [] (H& h, const T& t)
          {
              webkit_web_view_stop_loading (h.view);
              h.page = {};
              webkit_web_view_load_html (h.view, t.c_str(), nullptr);
          } },
        { "qnDownloadComplete=", Command::callWithText, "qnDownloadComplete" }, { "qnMinComplete=", Command::call, "qnMinComplete" },
        { "qnCloseComplete=", Command::call, "qnCloseComplete" }, { "qnBackMinComplete=", Command::call, "qnBackMinComplete" },
        { "qnBackCloseComplete=", Command::call, "qnBackCloseComplete" },
        { "qnClientCallBack=", Command::action, nullptr, [] (H& h, const T& t) { if (! t.empty()) h.sendToPage ({ "getMessagePush", t }); } },
        { "qnReload", Command::action, nullptr, [] (H& h, const T&)            { webkit_web_view_reload (h.view); } },
        { "qnKData=", Command::action, nullptr, [] (H& h, const T& t)          { if (! t.empty()) h.sendToPage ({ "pushKData", t }); } },
        { "qnToIM=", Command::action, nullptr, [] (H& h, const T& t)
          {
              if (t == "closeIM")
                  h.sendToPage ({ "windowClose" });
              else if (! t.empty())
                  h.sendToPage ({ "checkActiveId", t });
          } },
        { "qnBrowserId=", Command::action, nullptr, [] (H& h, const T& t)
          {
              webkit_web_view_stop_loading (h.view);

              if (const int id = std::atoi (t.c_str()); unsigned (id) / 10 == unsigned (h.messageId) / 10)
                  h.messageId = id;
          } },
        { "qnGoBack", Command::action, nullptr, [] (H& h, const T&)            { h.SendFocusBack(); } },
        { "qnPing", Command::action, nullptr, [] (H& h, const T&)              { h.SendToParent ("qnPong"); } } };
    return all;
}

void CBrowserHandler::takeCommand (const std::string& text)
{
    const auto& all = commands();
    const auto command = std::find_if (all.begin(), all.end(), [&] (auto& c) { return text.starts_with (c.key); });

    if (command == all.end())
    {
        refusals.clear();
        return loadAddress (text);
    }

    const auto argument = text.substr (std::strlen (command->key));

    switch (command->kind)
    {
        case Command::data:           userData[command->key] = text; shareUserData(); break;
        case Command::callWithText:   sendToPage ({ command->function, argument }); break;
        case Command::call:           sendToPage ({ command->function }); break;
        case Command::action:         command->run (*this, argument); break;
    }
}
