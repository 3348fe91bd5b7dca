#pragma once

// class X : public SingleInstance<X> has one instance for the whole program: made at the first getInstance, deleted by
// releaseInstance in the order that the end of the program asks for. X says `friend class SingleInstance<X>`.

#include <atomic>
#include <mutex>
#include <typeinfo>

// Since the program ends, what is asked for after its release stays unreleased, and what it would have kept is lost: the log names it.
inline std::atomic<bool> isProgramEnding { false };
void logLateInstance (const std::type_info&);

template <class T>
class SingleInstance
{
public:
    static T* getInstance()
    {
        if (auto* made = instance.load())
            return made;
        const std::lock_guard guard (lock);
        if (instance == nullptr)
        {
            if (wasReleased && isProgramEnding)
                logLateInstance (typeid (T));
            instance = new T;
        }
        return instance;
    }

    static T* getInstanceWithoutCreating() noexcept     { return instance; }

    static void releaseInstance()
    {
        T* last = nullptr;
        {
            const std::lock_guard guard (lock);
            last = instance.exchange (nullptr);
            wasReleased = true;
        }
        delete last;                                    // outside the lock: its end may ask for others
    }

    static void deleteInstance()                        { releaseInstance(); }

protected:
    ~SingleInstance()                                   // others may delete it, too, such as the framework at its end
    {
        if (static_cast<SingleInstance*> (instance.load()) == this)
            instance = nullptr;
    }

private:
    static inline std::recursive_mutex lock;
    static inline std::atomic<T*> instance { nullptr };
    static inline bool wasReleased = false;
};
