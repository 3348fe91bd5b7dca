#pragma once

// One usage event: a visit of a page, or a click. It belongs to whoever was signed in when it was made; his name and phone
// number are in it only as ciphers. A value; may be written on any thread.

#include <map>
#include <string>

#include <juce_core/juce_core.h>

struct QNBuriedEvent
{
    enum Kind { click = 2, visit = 3 };

    QNBuriedEvent() = default;
    QNBuriedEvent (const juce::String& label, int kind);        // now, of the user who is signed in; message thread

    static QNBuriedEvent fromPage (const juce::var&);           // what a web page reports of its own visit; message thread
    static QNBuriedEvent fromFile (const juce::var&);           // as `toJson` wrote it, with the user of that time

    juce::var toJson() const;                                   // stamped and signed at this moment

    juce::String label, code;
    int kind = 0;
    juce::int64 start = 0, end = 0;                             // ms since 1970
    std::map<juce::String, juce::String> extra;                 // further values by key; "sc" and "sn" are a stock's code and name

private:
    void readValues (const juce::var&);
    void takeCurrentUser();

    juce::String userId, userName, phone, deviceId;             // name and phone enciphered
    int userCategory = 1;
    bool isSigned = false;                                      // the service's word for signatures goes with a user only
};

juce::String encryptBuriedField (const juce::String&);
