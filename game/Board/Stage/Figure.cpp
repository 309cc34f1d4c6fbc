/*
 * Builds a figure from its kind, look, side and tools, and plays its clips through a mixer with
 * two inputs: 1 holds the clip that plays, 0 the one it replaces. Play fills the inputs, and
 * LateUpdate shifts the weight between them frame by frame. Play needs the mixer, which is there
 * only once Enabled has run.
 */
#include "game/Board/Stage/Figure.h"

namespace tindlewick::stage {

COMPONENT(Figure, Component)

static const std::map<std::string, std::pair<const char*, const char*>> TOOLS = {
    {"archer", {"arrow", "bow"}},  {"cleric", {"mace", "book"}},   {"knight", {"sword", "shield"}},
    {"mage", {"staff", nullptr}},  {"ruvor", {"hammer", nullptr}}, {"rorevo", {"banner", nullptr}},
    {"viraz", {"crook", nullptr}}, {"zevid", {"scythe", nullptr}}};

const Model& Figure::model() const { return library().asset<Model>("Models/" + _kind); }

void Figure::Created() {
    auto& animator = object().add<Animator>();
    animator.setModel(&library().asset<Model>("Models/" + _kind));
    auto& body = object().add<SkinnedRenderer>();
    body.setModel(&model());
    if (auto look = fmt::format("look{}", _look); model().part(look)) body.setPart(look);    // companions have but one
    body.setSide(_side);
    if (auto tools = TOOLS.find(_kind); tools != TOOLS.end()) {
        equip("tool.R", tools->second.first);
        equip("tool.L", tools->second.second);
    }
}

// Without a tool no hand is made either, and its reference stays empty. The sixth letter of the
// socket's name, R or L, tells which hand it is.
void Figure::equip(const char* socket, const char* tool) {
    if (!tool) return;
    auto* hand = newObject(socket, &object());
    hand->add<Socket>();
    auto* held = newObject(tool, hand);
    auto& renderer = held->add<MeshRenderer>();
    renderer.setModel(&library().asset<Model>(fmt::format("Models/{}", tool)));
    (socket[5] == 'R' ? _rightHand : _leftHand) = hand;
    if (std::string_view(tool) == "arrow") _arrow = held;
    if (std::string_view(tool) != "bow") return;
    renderer.setPart("bow");
    auto& line = held->add<Line>();
    line.width = 0.003f;
    line.color = {0.58f, 0.53f, 0.45f, 1};    // it isn't lit
    line.points = {{0, 0.5f, -0.08f}, {0, 0, -0.08f}, {0, -0.5f, -0.08f}};
    _bowstring = &line;
}

void Figure::Enabled() {
    // When enabled again, the figure keeps its graph and its clip instead of beginning anew.
    if (_mixer) return;
    auto* animator = find<Animator>();
    _graph = &animator->createGraph("figure");
    _mixer = &_graph->create<MixerPlayable>(2);
    animator->setSource(*_mixer);
    Play(_clip, 0);
    if (_playing) _playing->time = _seconds;
}

void Figure::Play(const std::string& name, float over, bool backwards) {
    auto* clip = model().skeleton->clip(name);
    if (!clip) return logWarning("{} has no clip '{}'", _kind, name);
    // Whatever is still fading out is dropped: a third clip in the middle of a blend cuts off the
    // first, and the second fades from full weight.
    if (_mixer->inputs[0].node) {
        auto* old = _mixer->inputs[0].node.get();
        _mixer->Disconnect(0);
        _graph->destroy(*old);
    }
    auto* before = _playing.get();
    if (before) _mixer->Disconnect(1), _mixer->Connect(0, *before, 1);
    _clip = name;
    _playing = &_graph->create<ClipPlayable>(*clip);
    if (backwards) _playing->time = clip->length, _playing->speed = -1;
    // The first clip has nothing to fade from and gets its full weight at once.
    _over = before ? over : 0, _blended = 0;
    _mixer->Connect(1, *_playing, _over > 0 ? 0 : 1);
}

bool Figure::HasEnded() const {
    if (!_playing || _playing->clip().loop) return false;
    return _playing->speed < 0 ? _playing->time <= 0 : _playing->time >= double(_playing->clip().length);
}

void Figure::PlayNext() {
    auto& clips = model().skeleton->clips;
    // After the last clip, or one that isn't in the list, comes the first. The list mustn't be
    // empty.
    auto at = std::ranges::find(clips, _clip, [](auto& clip) { return clip->name; });
    Play((at == clips.end() || ++at == clips.end() ? clips.front() : *at)->name);
}

void Figure::LateUpdate() {
    if (!_playing) return;
    _blended += Application::current().deltaTime();
    const float share = _over > 0 ? std::min(1.f, _blended / _over) : 1;
    _mixer->inputs[1].weight = share;
    _mixer->inputs[0].weight = 1 - share;
    auto& clip = _playing->clip();
    // The end is held for 0.6 seconds before Idle follows; Death is held for good. A clip played
    // backwards never gets this far.
    const bool isOver = !clip.loop && _playing->time >= double(clip.length) + 0.6;
    if (isOver && clip.name != "Death" && model().skeleton->clip("Idle")) Play("Idle", 0.3f);

    if (!_bowstring) return;
    // While it is drawn, the string is nocked a hand's breadth behind the right hand; the arrow flies from then on.
    auto moment = [&](std::string_view name) {
        for (auto& one : clip.moments)
            if (one.receiver == name) return double(one.seconds);
        // Stands for a moment that the clip lacks, so a clip without ToolAction keeps its arrow.
        return 1e9;
    };
    const double now = _playing->time;
    const bool shoots = moment("ToolEquip") < 1e9, loosed = shoots && now >= moment("ToolAction");
    SetActiveSafe(_arrow, !loosed);
    auto nock = vec3(0, 0, -0.08f);
    // The string's points are local to the bow, so the hand's point goes through the world into
    // the bow's space. With ToolActionBegin at 0.4 and ToolAction at 0.9 seconds, the string
    // follows the hand between them and then springs back.
    if (shoots && !loosed && now >= moment("ToolActionBegin"))
        nock = _bowstring->transform().toLocal(_rightHand->transform().toWorld({0, -0.1f, 0}));
    _bowstring->points[1] = nock;
}

}
