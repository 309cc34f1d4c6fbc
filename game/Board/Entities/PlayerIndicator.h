#pragma once

#include "engine/graphics/Renderer.h"
#include "engine/motion/Tween.h"

namespace tindlewick::entities {

class Pawn;

/// The ring under a pawn: it tells whose it is, by colour and by form. Under the chosen one it grows and begins to run.
class PlayerIndicator : public Component {
public:
    void Init(const Pawn& pawn);
    void Show(bool instant = false) { fade(1, instant); }
    void Hide(bool instant = false) { fade(0, instant); }
    void setAside(float share);       ///< others matter now: the figure stands in the dark
    void setInReach(bool inReach);    ///< whoever is chosen could strike it now

private:
    void Created() override;
    Task<> Start() override;
    void LateUpdate() override;
    void fade(float alpha, bool instant);
    void turnTo(float chosen);
    void choose(float share);
    void change(Tween& tween, float& share, float wanted);
    void light() const;
    void tint() const;

    Ref<MeshRenderer> _ring;    // always there
    Ref<Renderer> _glow;        // of the chosen one
    Asset<Model> _playerRing, _opponentRing;
    Color _playerColor{1, 1, 1, 1}, _opponentColor{1, 1, 1, 1};
    Color _playerAside{1, 1, 1, 0.5f}, _opponentAside{1, 1, 1, 0.5f};
    Gradient _playerGradient, _opponentGradient;
    float _selectedAnimationSpeed = 1, _selectedBorderSize = 0.2f, _unselectedBorderSize = 0.1f,
          _selectedCircleSize = 0.85f, _selectedSize = 1.2f;
    float _light = 0;    // on the figure, beside what lies on the board …
    float _selectedLight = 1.1f, _targetedLight = 0.15f, _asideLight = -0.62f;    // … and more for who counts
    // Around the figure, as seen from afar: chosen, aimed at as an enemy or as a friend, in reach, …
    Color _chosenEdge{1, 0.85f, 0.5f, 1}, _targetedEdge{1, 1, 1, 1}, _helpedEdge{1, 1, 1, 1}, _inReachEdge{1, 1, 1, 1};
    Color _playerEdge{0, 0, 0, 0}, _opponentEdge{0, 0, 0, 0};    // … of everybody else
    float _transitionDuration = 0.2f, _fadeDuration = 0.2f;
    FIELDS(_ring, _glow, _playerRing, _opponentRing, _playerColor, _opponentColor, _playerAside, _opponentAside,
           _playerGradient, _opponentGradient, _selectedAnimationSpeed, _selectedBorderSize, _unselectedBorderSize,
           _selectedCircleSize, _selectedSize, _light, _selectedLight, _targetedLight, _asideLight, _chosenEdge,
           _targetedEdge, _helpedEdge, _inReachEdge, _playerEdge, _opponentEdge, _transitionDuration, _fadeDuration)

    std::uint32_t _version = 0;    // of its place, when it was last turned
    bool _isFoe = false;
    float _shown = 1, _chosen = 0;    // 0 to 1
    bool _isInReach = false;
    float _wantedAside = 0;
    float _aside = 0, _inReach = 0, _targeted = 0;    // 0 to 1
    Tween _choosing, _stepping, _reaching, _targeting;
};

}
