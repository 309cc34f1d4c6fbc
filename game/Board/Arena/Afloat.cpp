/*
 * Bobs and tilts an object by sine waves of the application's time.
 */
#include "game/Board/Arena/Afloat.h"

namespace tindlewick::scenes {

COMPONENT(Afloat, Component)

void Afloat::Created() {
    _position = transform().localPosition();
    _euler = transform().localEuler();
}

void Afloat::Update() {
    const float wave = float(Application::current().time()) * 6.2831853f / _seconds;
    // Offsets start from the pose stored at creation, so they don't add up over the frames.
    transform().setLocalPosition(_position + vec3(0, _height * std::sin(wave), 0));
    transform().setLocalEuler(_euler + vec3(_roll * 0.4f * std::sin(wave * 0.7f), 0, _roll * std::sin(wave + 1)));
}

}
