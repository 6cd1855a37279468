// Where the player chooses a name and a flag: in the league's introduction, and later in the profile.
#pragma once

#include "engine/canvas/text_field.h"
#include "features/meta/league/rank_view.h"

class RenamingPopupView : public ContestPopupView {
public:
    // The popup reaches these two through the scene, so a derived popup needs both in its layout,
    // whatever else it shows.
    Ref<TextField> InputField;
    Ref<UiButtonBase> RenameButton;
    std::string DefaultPlayerName = "Player";
    // Unset here. The introduction sets it to 11 in its constructor, while the profile popup
    // leaves it as it is.
    std::optional<std::int32_t> LongestName;  // in characters
    FIELDS(ContestPopupView, InputField, RenameButton, DefaultPlayerName, LongestName)

    void Link(Contexts& contexts, GameEntity& entity) override;
    void AddListeners() override;
    void OnDestroyed(GameEntity& entity) override;

private:
    void OnName(const std::string& typed);
};

// The ranks that it shows are an example.
class LeaderboardIntroPopupView final : public RenamingPopupView {
public:
    std::vector<Ref<LeaderboardRankElementView>> OtherPlayers;  // at most six
    Ref<LeaderboardRankElementView> PlayerRankElement;
    Ref<UiButtonBase> PlayButton;
    FIELDS(RenamingPopupView, OtherPlayers, PlayerRankElement, PlayButton)

    LeaderboardIntroPopupView() { LongestName = 11; }
    void Link(Contexts& contexts, GameEntity& entity) override;
    void AddListeners() override;
};

// One flag of the profile's choice. It keeps its own flag id, so the same id can be sent to a row
// of holders and each works out by itself whether it is the chosen one.
class LeaderboardProfileFlagHolderView final : public Behaviour {
public:
    Ref<UiImage> FlagImage;
    Ref<UiButtonBase> Button;
    Ref<SceneObject> SelectedBackground, SelectedCheckmark;
    FIELDS(Behaviour, FlagImage, Button, SelectedBackground, SelectedCheckmark)

    void Initialize(std::string flagId, std::shared_ptr<Sprite> flag, bool isSelected);
    void SelectFlag(bool isSelected);
    // With the id "FR", a holder of "FR" is selected and a holder of "DE" is deselected, so no one
    // has to remember the previous choice.
    void SetIsSelected(const std::string& flagId) { SelectFlag(flagId == flagId_); }

protected:
    void whenCreated() override;

private:
    // Starts out empty, and in that state matches only an empty flag id.
    std::string flagId_;
};

// Listens for the player's flag id, as the leagues popup does, so a change reaches both while they
// are open.
class LeaderboardProfilePopupView final : public RenamingPopupView,
                                          public IAnyLeaderboardPlayerFlagIdListener {
public:
    Ref<SceneObject> FlagHolderParent;
    TemplateOf<LeaderboardProfileFlagHolderView> FlagTemplate;
    Ref<UiImage> FlagImage, LeagueCupImage;
    Ref<UiLabel> LeagueHeaderLabel;
    FIELDS(RenamingPopupView, FlagHolderParent, FlagTemplate, FlagImage, LeagueCupImage, LeagueHeaderLabel)

    void Link(Contexts& contexts, GameEntity& entity) override;
    void OnAnyLeaderboardPlayerFlagId(GameEntity& entity, const std::string& value) override;

private:
    std::vector<Ref<LeaderboardProfileFlagHolderView>> holders_;
};
