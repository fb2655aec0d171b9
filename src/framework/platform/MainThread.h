#pragma once

#include <functional>

// Work that comes back to the main thread. Posted calls run there between two frames, in the order
// in which they were posted.
void postToMainThread(std::function<void()> work);
// From now on the guard runs each posted call, and can catch what nobody else does.
void guardPostedWork(void (*guard)(const std::function<void()>& work));

extern "C" {
// Calls function(argument) on the main thread; every caller passes 1 as the count.
void handlerPost(void (*function)(void*), void* argument, int count);

// For threads of one's own that call Java.
void attachThread();
void detachThread();
}

// Without a Java VM nobody fetches posted work; a plain test does it with this.
void runPostedWork();
