#include <gtest/gtest.h>

#include "harness/Suppressions.h"
#include "sys/Zone.h"

int main (int argc, char** argv)
{
    testing::InitGoogleTest (&argc, argv);
    return RUN_ALL_TESTS();
}
