#pragma once

namespace lussetBase::Threading {

// Ends the process, in builds that check, when a second thread does what is the main thread's
// alone. The first to ask is the main thread.
#ifdef NDEBUG
inline void expectMainThread() {}
#else
void expectMainThread();
#endif

}  // namespace lussetBase::Threading
