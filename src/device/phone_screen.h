// What the phone draws over the game: advertisements, banners, and the dialogs of its services.
//
// It lives outside the game's time, because an advertisement pauses the game: the phone's own step shows how
// things stand, and while it covers a resting game the frame goes on taking touches and drawing. Services
// speak English; content/texts/phone.json says the same in the language of the phone.
#pragma once

#include <map>

#include "engine/canvas/controls.h"
#include "engine/canvas/text_box.h"
#include "engine/canvas/ui_group.h"
#include "engine/scene/behaviour.h"

struct AdOnScreen;
struct DeviceDialog;

// Something that moves in an advertisement: to and fro about its place, once in so many seconds.
class AdActor final : public Behaviour {
public:
    Vector2 Sway;
    float Tilt = 0, Swell = 0;  // degrees, and parts of its size
    float Seconds = 2, Phase = 0;
    FIELDS(Behaviour, Sway, Tilt, Swell, Seconds, Phase)

    void pose(double time);

private:
    std::optional<Vector2> place_;
};

class PhoneScreen final : public Behaviour {
public:
    Ref<Picture> Banner;
    Ref<PressButton> BannerButton;
    Ref<UiRect> Posters;  // one for each network, by its name

    Ref<UiGroup> Dialog;
    Ref<UiRect> Sheet;
    Ref<TextBox> DialogIcon, DialogTitle, DialogText, DialogNote;
    std::vector<Ref<PressButton>> Choices;
    std::map<std::string, std::string> Icons, Notes;  // by question

    Ref<Picture> Ad;
    Ref<UiRect> Films;  // like the posters
    Ref<UiRect> AdTop;  // keeps clear of a notch
    Ref<TextBox> AdTime;
    Ref<Picture> AdProgress;
    Ref<PressButton> AdVisit, AdClose;
    FIELDS(Behaviour, Banner, BannerButton, Posters, Dialog, Sheet, DialogIcon, DialogTitle, DialogText,
           DialogNote, Choices, Icons, Notes, Ad, Films, AdTop, AdTime, AdProgress, AdVisit, AdClose)

    static void update(double seconds);  // makes the screen when there is something to show
    static bool coversGame();            // while the game rests beneath
    static void hearBackKey();           // what lies over the game has it first

protected:
    void whenCreated() override;

private:
    float unitsOf(int pixels) const;
    void showBanner();
    void showDialog(const DeviceDialog& dialog);
    void showAd(const AdOnScreen& ad);
    void choose(PressButton& choice);

    double time_ = 0, dialogSince_ = 0;
};
