#pragma once

// Panels that remember what happened to them, for tests of pages.

#include "frame/PageServices.h"

namespace test {

struct Panel : BaseComponent
{
    using BaseComponent::BaseComponent;

    void handleMessage (const juce::Message& message) override
    {
        BaseComponent::handleMessage (message);
        juce::var data;

        if (getMessageData (data) && int (data["FunctionNo"]) == 200)
            code = data["Code"].toString();
    }

    juce::String getCurrentCode() override      { return code; }
    int getExtraHeight() override               { return 26; }
    void setSizeMode (int mode)                 { sizeMode = mode; }
    void toggle()                               { callbackC (0); }

    juce::String code;
};

// The panel types "A" to "D" for as long as the test runs.
struct PanelTypes
{
    PanelTypes()
    {
        for (auto* type : { "A", "B", "C", "D", "KChart", "ReportList" })
            pageServices().panels[type] = [] (auto& request) { return std::make_unique<Panel> (request.name, request.title, request.pageState); };
    }

    ~PanelTypes()
    {
        for (auto* type : { "A", "B", "C", "D", "KChart", "ReportList" })
            pageServices().panels.erase (type);

        ComponentRouter::releaseInstance();
    }
};

}
