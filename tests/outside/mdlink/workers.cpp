// Loops over several threads.

#include <gtest/gtest.h>
#include <pthread.h>

#include "mdlink/market/Workers.h"

TEST (Workers, DoItAllWhenTheSystemGivesNoFurtherThread)
{
    pthread_attr_t usual, impossible;
    pthread_getattr_default_np (&usual);
    pthread_getattr_default_np (&impossible);
    pthread_attr_setstacksize (&impossible, std::size_t (1) << 50);
    pthread_setattr_default_np (&impossible);
    EXPECT_THROW (std::thread ([] {}).join(), std::system_error);
    std::atomic<int> done { 0 };
    mdlink::market::inParallel (1000, 1, [&] (int) { ++done; });
    pthread_setattr_default_np (&usual);
    EXPECT_EQ (done, 1000);
}
