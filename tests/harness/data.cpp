#include <gtest/gtest.h>

#include <juce_events/juce_events.h>

#include "harness/ProgramFolder.h"
#include "harness/Suppressions.h"
#include "sys/Zone.h"

int main (int argc, char** argv)
{
    testing::InitGoogleTest (&argc, argv);
    const test::OwnProgramFolder folder;
    juce::ScopedJuceInitialiser_GUI messageThread;
    return RUN_ALL_TESTS();
}
