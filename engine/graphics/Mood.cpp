#include "engine/graphics/Mood.h"

#include "engine/graphics/World.h"

namespace tindlewick {

DATA_ASSET(Mood, DataAsset)
DATA_ASSET(Weather, DataAsset)
COMPONENT(Lamp, Component)

MoodValues mix(const MoodValues& from, const MoodValues& to, float share) {
    auto result = share < 0.5f ? from : to;
    auto blend = [&](auto MoodValues::*... member) {
        using glm::mix;
        ((result.*member = mix(from.*member, to.*member, share)), ...);
    };
    blend(&MoodValues::sunTravels, &MoodValues::fogByPlace, &MoodValues::fogByEye, &MoodValues::blur,
          &MoodValues::middle, &MoodValues::shadowMiddle);
    blend(&MoodValues::sun, &MoodValues::fill, &MoodValues::rim, &MoodValues::glow, &MoodValues::flames,
          &MoodValues::shadowed);
    blend(&MoodValues::sunColor, &MoodValues::sky, &MoodValues::ground, &MoodValues::front, &MoodValues::fog,
          &MoodValues::horizon, &MoodValues::haze, &MoodValues::zenith, &MoodValues::leaves);
    result.floats = from.floats || to.floats;
    return result;
}

MoodValues Weather::over(MoodValues mood) const {
    if (!mood.isOutside) return mood;
    mood.sunColor = _sunColor, mood.sun *= _sun;
    mood.sky = _sky, mood.ground = _ground, mood.leaves = _leaves;
    mood.fog = mood.horizon = mood.haze = mood.zenith = _air;
    return mood;
}

void Lamp::Enabled() {
    Application::current().get<World>().lamps.push_back(this);
    _since = Application::current().time();
}
float Lamp::shining() const {
    if (lasts <= 0) return 1;
    return std::clamp(1 - float(Application::current().time() - _since) / lasts, 0.f, 1.f);
}
void Lamp::Disabled() {
    std::erase_if(Application::current().get<World>().lamps, [&](auto& lamp) { return !lamp || lamp == this; });
}

}
