/*
 * Each page of the export wizard is a state that gets the wizard itself when the user moves on or
 * back. The first page takes a path and a file type, the second the columns, and the last shows a
 * progress bar while its timer runs. The last one also keeps the wizard by reference, so the
 * wizard must outlive it.
 */
#pragma once

// The three steps of the export.

#include "quotelist/CExportStock.h"
#include "widgets/buttons/Ticked.h"

class CSelectFile final : public CSelectState
{
public:
    CSelectFile();

    void nextStep (CExportStock&) override;
    void paint (juce::Graphics&) override;
    void resized() override;

private:
    void browse();

    juce::TextEditor pathEditor;
    CHvButton browseButton { juce::String (L"浏览") };
    juce::ComboBox typeBox;
    juce::String confirmedPath;                  // the user was asked about it already
};

class CTableTitleList final : public juce::Component             // a check box for each column
{
public:
    explicit CTableTitleList (int tableType);

    std::function<void()> onChange;
    juce::StringArray getSelectedKeys() const;
    void setAllSelected (bool);
    void fitToWidth (int width);
    void resized() override;

private:
    // Owns the boxes: removing one from the array deletes it.
    juce::OwnedArray<TickBox> boxes;
};

class CSelsectData final : public CSelectState
{
public:
    explicit CSelsectData (int tableType);

    void prevStep (CExportStock&) override;
    void nextStep (CExportStock&) override;
    void paint (juce::Graphics&) override;
    void resized() override;

private:
    void updateCaption();

    CHvButton allButton { juce::String (L"全选") }, clearButton { juce::String (L"清空") };
    juce::String caption;
    CTableTitleList columns;
    juce::Viewport viewport;
};

class CSelectProgress final : public CSelectState, private juce::Timer
{
public:
    explicit CSelectProgress (CExportStock&);

    void prevStep (CExportStock&) override;
    void paint (juce::Graphics&) override;
    void resized() override;

private:
    void onExportFinished (bool ok, const juce::String& error);
    void timerCallback() override;

    CExportStock& wizard;
    double progressValue = 0;
    // The bar keeps a reference to progressValue and polls it, so that field must be declared
    // first and changing it is enough to move the bar.
    juce::ProgressBar progressBar { progressValue };
    juce::String statusText { L"开始准备数据" };
};
