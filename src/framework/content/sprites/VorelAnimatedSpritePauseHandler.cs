using Vorel.Pausing;

namespace Vorel.Sprites.Animations;

/// <summary>Holds its sprite's clip while the game is paused. A clip that the game itself paused stays so.</summary>
public class VorelAnimatedSpritePauseHandler : PausableBehaviour
{
    VorelAnimatedSprite? _sprite;
    bool _isPaused;

    protected override void OnCreated() => _sprite = Node.Get<VorelAnimatedSprite>();

    // the sprite asks for its handler first, so it may join after this one was created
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
