using Vorel.Pausing;

namespace Vorel.Sprites.Animations;

/// <summary>Pauses the clip of its sprite along with the game. A clip that was already paused stays paused.</summary>
public class VorelAnimatedSpritePauseHandler : PausableBehaviour
{
    VorelAnimatedSprite? _sprite;
    bool _isPaused;

    protected override void OnCreated() => _sprite = Node.Get<VorelAnimatedSprite>();

    // looked up late: the sprite requires this handler and may be created after it
    VorelAnimatedSprite? Sprite => _sprite ??= Node.Get<VorelAnimatedSprite>();

    protected override void OnPaused()
    {
        if (Sprite is not { IsPlaying: true } sprite || !sprite.Exists) return;
        sprite.Pause();
        _isPaused = true;
    }

    protected override void OnResumed()
    {
        if (!_isPaused || Sprite == null) return;
        Sprite.Resume();
        _isPaused = false;
    }
}
