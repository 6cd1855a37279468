// A moving picture: what stands on a canvas for how long, one after the other.
//
// content/films/wave.gif (or .webp) holds the film "wave".
#pragma once

#include "engine/canvas/picture.h"

class Film : public Asset {
public:
    struct Frame {
        std::shared_ptr<Sprite> sprite;
        float seconds;
    };
    std::vector<Frame> frames;  // at least one

    FIELDS(Asset)
};

// Shows a film on a canvas, like any picture: at rest its first frame, after the end its last one.
class MovingPicture : public Picture {
public:
    const std::shared_ptr<Film>& film() const { return film_; }
    void film(std::shared_ptr<Film> film);

    void play();  // from the beginning
    void stop();  // and stands still
    bool isPlaying() const { return isPlaying_; }

    bool loops = false;
    Event<> ended;  // the last frame has had its time; with loops after each round

    FIELDS(Picture, film_, loops)

protected:
    void whenCreated() override;
    void eachStep() override;

private:
    std::shared_ptr<Film> film_;
    std::size_t shown_ = 0;
    float left_ = 0;  // of the shown frame's time
    bool isPlaying_ = false;
};
