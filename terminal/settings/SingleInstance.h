#pragma once

// class X : public SingleInstance<X> has one instance for the whole program: made at the first getInstance, deleted by
// releaseInstance in the order that the end of the program asks for. X says `friend class SingleInstance<X>`.

#include <memory>
#include <mutex>
#include <utility>

template <class T>
class SingleInstance
{
public:
    static T* getInstance()
    {
        const std::lock_guard guard (lock);
        if (instance == nullptr)
            instance = new T;
        return instance;
    }

    static void releaseInstance()
    {
        T* last = nullptr;
        {
            const std::lock_guard guard (lock);
            std::swap (last, instance);
        }
        delete last;                                    // outside the lock: its end may ask for others
    }

private:
    static inline std::recursive_mutex lock;
    static inline T* instance = nullptr;
};
