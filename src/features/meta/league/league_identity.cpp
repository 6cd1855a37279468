/*
 * Lets the player choose a name and a flag, in the introduction and in the profile. Typing writes
 * straight to the game entity, so there is nothing to confirm before a popup closes. A click on a
 * flag goes the same way: the holder stores the id, and the profile hears of the change and
 * refreshes its holders and its own flag image.
 */
#include "features/meta/league/league_identity.h"

#include "components/game.h"
#include "features/meta/league/league_service.h"
#include "framework/services/locale_service.h"

void RenamingPopupView::Link(Contexts& contexts, GameEntity& entity) {
    ContestPopupView::Link(contexts, entity);
    // The field is filled before OnName() listens, so the stored name isn't taken for typing.
    InputField->text(game().leaderboardPlayerName().Value);
    InputField->changed += {this, &RenamingPopupView::OnName};
    InputField->submitted += {this, &RenamingPopupView::OnName};
}

void RenamingPopupView::AddListeners() {
    on(*RenameButton, [this] { InputField->activate(); });
}

void RenamingPopupView::OnDestroyed(GameEntity& entity) {
    InputField->deactivate();
    ContestPopupView::OnDestroyed(entity);
}

void RenamingPopupView::OnName(const std::string& typed) {
    // The cut name goes back into the field, but the default name doesn't: a cleared field stays
    // empty while the default is stored, so the player can type a new name without deleting the
    // default first.
    const std::string name = LongestName ? firstCharacters(typed, std::size_t(*LongestName)) : typed;
    InputField->text(name);
    game().ReplaceLeaderboardPlayerName(name.empty() ? DefaultPlayerName : name);
}

// --- the introduction ---

void LeaderboardIntroPopupView::Link(Contexts& contexts, GameEntity& entity) {
    constexpr std::int32_t PlayerRank = 997, Rows = 7;
    RenamingPopupView::Link(contexts, entity);
    std::vector<std::int32_t> ranks = LeaderboardService::GetRanks(PlayerRank, Rows);
    // The player's own rank is taken out because his row is a separate element. Below, at() throws
    // if the popup has more rival rows than ranks are left.
    std::erase(ranks, PlayerRank);
    for (std::size_t row = 0; row < OtherPlayers.size(); ++row)
        OtherPlayers[row]->setAsRival(ranks.at(row), PlayerRank);

    game().ReplaceLeaderboardPlayerFlagId(LocaleService::Instance().Region());
    PlayerRankElement->SetAsPlayer();
    PlayerRankElement->SetRank(PlayerRank);
    PlayerRankElement->SetFlagIcon(LeaderboardService::playerFlag());
}

void LeaderboardIntroPopupView::AddListeners() {
    RenamingPopupView::AddListeners();
    on(*PlayButton, [this] { Close(); });
}

// --- the profile ---

void LeaderboardProfileFlagHolderView::whenCreated() {
    Button->AddClickListener([this](UiButtonBase&) {
        // Marks itself at once; the profile's listener then passes the new id to its holders, this
        // one included.
        SelectFlag(true);
        game().ReplaceLeaderboardPlayerFlagId(flagId_);
    });
}

void LeaderboardProfileFlagHolderView::Initialize(std::string flagId, std::shared_ptr<Sprite> flag,
                                                  bool isSelected) {
    flagId_ = std::move(flagId);
    object().name("Flag " + flagId_);
    FlagImage->sprite(std::move(flag));
    SelectFlag(isSelected);
}

void LeaderboardProfileFlagHolderView::SelectFlag(bool isSelected) {
    SelectedBackground->active(isSelected);
    SelectedCheckmark->active(isSelected);
}

void LeaderboardProfilePopupView::Link(Contexts& contexts, GameEntity& entity) {
    RenamingPopupView::Link(contexts, entity);
    entity.AddAnyLeaderboardPlayerFlagIdListener(*this);
    const auto& look = LeaderboardService::GetLeagueSpecification(LeaderboardService::currentLeague());
    FlagImage->sprite(LeaderboardService::playerFlag());
    LeagueCupImage->sprite(look.CupSprite);
    LeagueHeaderLabel->SetStaticText(LeaderboardService::heading(look.LeagueType));
    LeagueHeaderLabel->color(look.RibbonColor);
    for (const std::shared_ptr<Sprite>& flag : Configs::Leaderboard->FlagGenerator->FlagIcons) {
        // Empty slots are passed over here as in the config's faults().
        if (!flag) continue;
        holders_.push_back(&FlagTemplate.instantiate(FlagHolderParent.get()));
        holders_.back()->Initialize(flag->name(), flag,
                                    flag->name() == game().leaderboardPlayerFlagId().Value);
    }
}

void LeaderboardProfilePopupView::OnAnyLeaderboardPlayerFlagId(GameEntity&, const std::string& value) {
    for (const auto& holder : holders_) holder->SetIsSelected(value);
    FlagImage->sprite(LeaderboardService::playerFlag());
}
