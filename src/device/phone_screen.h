// What the phone draws over the game: advertisements, banners, and the dialogs of its services.
//
// It lives outside the game's time, because an advertisement pauses the game: the phone's own step shows how
// things stand, and while it covers a resting game the frame goes on taking touches and drawing.
#pragma once

#include "engine/behaviour.h"
#include "engine/controls.h"
#include "engine/text_box.h"

class PhoneScreen final : public Behaviour {
public:
    Ref<Picture> Banner;
    Ref<PressButton> BannerButton;
    Ref<TextBox> BannerText;

    Ref<Picture> Dialog;
    Ref<TextBox> DialogTitle, DialogText;
    std::vector<Ref<PressButton>> Choices;

    Ref<Picture> Ad;
    Ref<TextBox> AdTitle, AdTime;
    Ref<Picture> AdProgress;
    Ref<PressButton> AdVisit, AdClose;
    FIELDS(Behaviour, Banner, BannerButton, BannerText, Dialog, DialogTitle, DialogText, Choices, Ad, AdTitle,
           AdTime, AdProgress, AdVisit, AdClose)

    static void update();      // makes the screen when there is something to show
    static bool coversGame();  // while the game rests beneath

protected:
    void whenCreated() override;

private:
    void show();
    void choose(PressButton& choice);
};
