#include "battle/partner/PartnerLog.h"

#include "battle/flow/BattleRun.h"
#include "battle/partner/PartnerHub.h"

namespace Quest {

void tellPartner(BattleRun&, const Outcome&) {}

void tellPartner(BattleRun& run, LogEntry entry) {
    if (run.partner) {
        run.partner->send(std::move(entry));
    }
}

}  // namespace Quest
