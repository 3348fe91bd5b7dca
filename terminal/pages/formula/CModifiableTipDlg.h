#pragma once

// The window of a content that can hold unsaved changes: its close button asks about them once. Message thread.

#include "widgets/dialogs/CQNCommonDialog.h"

class CModifiableTipDlg final : public CQNCommonDialog
{
public:
    struct CListener
    {
        virtual ~CListener() = default;
        virtual void confirm() = 0;
        virtual bool hasInput() = 0;
        virtual void cancel() = 0;
    };

    CModifiableTipDlg (const juce::String& promptTitle, const juce::String& title, juce::Component* content, CListener&);

    void mouseDoubleClick (const juce::MouseEvent&) override;

private:
    bool isSecondCall = false;
};
