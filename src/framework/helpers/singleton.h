// Services that exist once: made when first asked for, and there until the process ends.
#pragma once

template <class T>
class Singleton {
public:
    static T& Instance() {
        static T& instance = *new T;  // never destroyed, so that the last callbacks still find it
        return instance;
    }
    Singleton(const Singleton&) = delete;

protected:
    Singleton() = default;
};
