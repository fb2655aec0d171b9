/*
 * Opens a help window while a finger presses an area, and ends it afterwards.
 */
#include "battle/signs/HelpSign.h"

#include "battle/run/BattleRun.h"
#include "battle/signs/HelpWindow.h"

namespace Quest {

// An open press is let through first because its own window holds Wait::Help and would otherwise
// forbid itself. The callbacks keep this, so a sign mustn't be moved once it is built.
HelpSign::HelpSign(BattleRun& run, engine::Node& area, Open open)
    : m_press(&area, {.mayOpen =
                          [this, &run] {
                              // Signs that lie over each other explain themselves one at a time.
                              return m_press.isOpen() ||
                                     (mayExplain(run) && !run.waits->any({Wait::Help}));
                          },
                      .open = [this, open = std::move(open)] { m_window = open(); },
                      .close =
                          [this] {
                              // The window may have ended by itself already, when the battle went
                              // on.
                              if (HelpWindow* window = m_window.get()) {
                                  window->end();
                              }
                          },
                      .takesSliding = true}) {}

}  // namespace Quest
