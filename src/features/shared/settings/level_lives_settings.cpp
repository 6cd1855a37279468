/*
 * Reports a video that gives back no life and an empty price list, the latter even while coins are
 * disabled.
 */
#include "features/shared/settings/level_lives_settings.h"

std::vector<std::string> ScriptableLevelLivesConfig::faults() const {
    std::vector<std::string> faults;
    if (RecoverLives < 1) faults.push_back("A video gives nothing back");
    if (RecoveryCoinsCostPerRevive.empty()) faults.push_back("RecoveryCoinsCostPerRevive names no price");
    return faults;
}
