using Vorel.Audio;

namespace Vorel.UI.ButtonEffects;

/// <summary>Scales the button while it is pressed.</summary>
public class ScaleButtonEffect : VUIButtonEffect
{
    [Stored] public Node? TransformToAffect;
    [Stored] public Vector3 _downScale = Vector3.One;
    [Stored] public bool _useScaleByFactor;
    [Stored] public float _scaleByFactor = 1;
    [Stored] public Vector3 _initialScale = Vector3.One;

    protected override void OnCreated()
    {
        base.OnCreated();
        if (TransformToAffect == null) TransformToAffect = Node;
        _initialScale = TransformToAffect.LocalScale;
        if (_useScaleByFactor) _downScale = _initialScale * _scaleByFactor;
    }

    void Scale(Vector3 scale) { if (TransformToAffect != null) TransformToAffect.LocalScale = scale; }

    public override void OnButtonPressed(IVUIButton button) => Scale(_downScale);
    public override void OnButtonReleased(IVUIButton button) => Scale(_initialScale);
    public override void OnButtonSelected(IVUIButton button) => Scale(_initialScale);
    public override void OnButtonDeselected(IVUIButton button) => Scale(_initialScale);
}

public class SoundButtonEffect : VUIButtonEffect
{
    [Stored] public Sound? _pressedSoundEffect, _releasedSoundEffect;

    public Sound? PressedSoundEffect { get => _pressedSoundEffect; set => _pressedSoundEffect = value; }
    public Sound? ReleasedSoundEffect { get => _releasedSoundEffect; set => _releasedSoundEffect = value; }

    static void Play(Sound? sound) { if (sound != null) AudioManager.Instance.PlayUISFX(sound, true); }

    public override void OnButtonPressed(IVUIButton button) => Play(_pressedSoundEffect);
    public override void OnButtonReleased(IVUIButton button) => Play(_releasedSoundEffect);
}
