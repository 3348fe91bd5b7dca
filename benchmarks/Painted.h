#pragma once

// A component painted as a window does it: into a picture that stays, and only where it asked for it.

#include <algorithm>

#include <juce_gui_basics/juce_gui_basics.h>

#include "Goals.h"

class Painted
{
public:
    Painted (juce::Component& c, int width, int height) : component (c), picture (juce::Image::ARGB, width, height, true)
    {
        component.setCachedComponentImage (dirty);
    }

    // Processor time of a change together with what it makes the component paint.
    template <class Change> double after (Change change)
    {
        const auto start = processorMilliseconds();
        change();
        if (! dirty->areas.isEmpty())
        {
            juce::LowLevelGraphicsSoftwareRenderer renderer (picture, {}, dirty->areas);
            juce::Graphics g (renderer);
            dirty->areas.clear();
            component.paintEntireComponent (g, true);
        }
        return processorMilliseconds() - start;
    }

    template <class Change> double median (int times, Change change)
    {
        std::vector<double> all;
        for (int i = 0; i < times; ++i)
        {
            all.push_back (after ([&] { change (i); }));
            juce::MessageManager::getInstance()->runDispatchLoopUntil (1);          // what follows from it later does not count
            after ([] {});
        }
        std::nth_element (all.begin(), all.begin() + times / 2, all.end());
        return all[size_t (times / 2)];
    }

    void repaintAll()                                           { repaint (component); }

    // What was painted, for a person to look at.
    void save (const char* path)
    {
        const juce::File file { juce::String (path) };
        file.deleteFile();
        juce::PNGImageFormat().writeImageToStream (picture, *file.createOutputStream());
    }

private:
    struct Dirty : juce::CachedComponentImage
    {
        explicit Dirty (juce::Component& c) : component (c) {}
        void paint (juce::Graphics&) override {}
        bool invalidateAll() override                               { areas = component.getLocalBounds(); return true; }
        bool invalidate (const juce::Rectangle<int>& area) override { areas.add (area); return true; }
        void releaseResources() override {}

        juce::Component& component;
        juce::RectangleList<int> areas;
    };

    static void repaint (juce::Component& c)
    {
        c.repaint();
        for (auto* child : c.getChildren())
            repaint (*child);
    }

    juce::Component& component;
    Dirty* dirty = new Dirty (component);                       // the component deletes it
    juce::Image picture;
};
