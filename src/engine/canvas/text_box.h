// Text on a canvas. StyledText tells what can be said about it.
#pragma once

#include "engine/canvas/graphic.h"
#include "engine/canvas/layouts.h"
#include "engine/text/styled_text.h"

class TextBox : public Graphic, public StyledText, public SizedContent {
public:
    TextBox() : Graphic(false) { color(FromStyle); }

    float shownSize() const { return fittingSize(rect().size()); }  // after it became small enough
    std::string linkAt(Vector2 pixel) const;                        // its id; empty beside all links
    Vector2 preferredSize(float widest = TextLayout::Unlimited) const override;

    FIELDS(Graphic, text_, style_, font_, size_, shrinks_, wraps_, align_, outline_, characterSpacing_,
           wordSpacing_, lineSpacing_, paragraphSpacing_)

protected:
    void whenCreated() override;
    void paint(Painting& painting) override { paintText(painting, rect().rect(), color()); }

private:
    void textChanged() override;
    void takeColor(Color ofStyle) override { color(ofStyle); }
};
