// saver FILE: checks what the last run of this program left of one of the user's files, then saves it for ever. It is killed
// at any moment; the next run must find something whole. Exit code 3: it did not.

#include <cstdio>
#include <cstring>

#include <juce_gui_basics/juce_gui_basics.h>

#include "data/account/CUserMgr.h"
#include "data/formula/CFormulaMgr.h"
#include "data/quotes/SpiritRecordMgr.h"
#include "settings/AppConfig.h"
#include "settings/CustomMgr.h"
#include "sys/Files.h"
#include "sys/Writer.h"
#include "sys/Zone.h"
#include "widgets/looks/CLookAndFeelMgr.h"

namespace {

// Each state of a file says one number many times over, so that half a state shows.
juce::String textOf (int number)
{
    return juce::String::repeatedString (juce::String (number).paddedLeft ('0', 8) + " ", 50 + number % 200);
}

bool isWhole (const juce::String& text)
{
    return text.isNotEmpty() && text == textOf (text.substring (0, 8).getIntValue());
}

struct File
{
    const char *name, *path;
    bool (*check)();
    void (*save) (int);
};

const File files[] = {
    { "settings", "UserCustom/config", [] { return isWhole (AppConfig::getInstance()->getValue ("saver").toString()); },
      [] (int n) { AppConfig::getInstance()->setValue ("saver", textOf (n)); } },

    { "archive", "UserCustom/customArchive.json",
      [] { juce::var value; CustomMgr::getInstance()->getValue ("saver", value); return isWhole (value.toString()); },
      [] (int n) { CustomMgr::getInstance()->setValue ("saver", textOf (n)); } },

    { "users", "set.xml", [] { auto* user = CUserMgr::getInstance()->getFirstSavedUser(); return user != nullptr && isWhole (juce::String (user->message_service)); },
      [] (int n)
      {
          UserInfo user;
          user.name = "anna";
          user.remember_psw = true;
          user.message_service = textOf (n).toStdString();
          CUserMgr::getInstance()->addSavedUser (user, true);
          CUserMgr::getInstance()->saveUsers();
      } },

    { "formulas", nullptr,
      [] { auto formula = CFormulaMgr::getInstance()->findFormula ("SAVER"); return formula != nullptr && isWhole (juce::String (formula->getDescription())); },
      [] (int n)
      {
          auto formula = std::make_shared<CIndicator>();
          formula->setName ("SAVER");
          formula->setSourceText ("A:CLOSE;");
          formula->setDescription (textOf (n).toStdString());
          CFormulaMgr::getInstance()->addFormula (formula);
          CFormulaMgr::getInstance()->saveCustomFormulas();
      } },
};

}

int main (int argc, char** argv)
{
    juce::ScopedJuceInitialiser_GUI loop;
    CustomMgr::useUserName ([] { return juce::String(); });
    if (argc > 1 && std::strcmp (argv[1], "formulas") == 0)       // they cost a start more than all the rest
        CFormulaMgr::getInstance()->loadAll();

    for (auto& file : files)
        if (argc > 1 && std::strcmp (argv[1], file.name) == 0)
        {
            const auto marker = sys::programFile (juce::String ("saved-" + juce::String (file.name)).toStdString());
            if (sys::fs::exists (marker) && ! file.check())
                return 3;
            int number = 1;
            file.save (number);
            if (! file.check())
                return 3;
            sys::finishWriting();
            sys::replaceFile (marker, "");
            std::puts ("saving");
            std::fflush (stdout);
            for (;;)
                file.save (++number % 100000);
        }

    return 2;
}
