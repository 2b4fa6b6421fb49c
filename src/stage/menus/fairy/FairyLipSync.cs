using Vorel.Audio;
using Vorel.Cameras;

namespace Velmora.Stage;

/// <summary>Opens the fairy's mouth according to the loudness of her voice, and nods with the words. Ignores the narrator's lines.</summary>
sealed class FairyLipSync : Component
{
    const float Silent = 0.04f, Loud = 0.45f, OpenRate = 34, CloseRate = 18, Shaped = 0.15f, Nods = 7;

    /// <summary>Position of her head on the screen while she speaks, otherwise null.</summary>
    public static Vector2? ScreenPosition { get; private set; }

    [Stored] public Node m_Mouth = null!, m_Head = null!;
    float open, weight;

    protected override void OnDisabled() => ScreenPosition = null;

    protected override void OnLateFrame()
    {
        var voice = AudioManager.Instance.NarratorAudioSource;
        bool speaks = voice is { IsPlaying: true, Sound: { } line } && Voices.IsFairyLine(line.Name);
        float wanted = speaks ? SmoothStep(Silent, Loud, voice!.Peak) : 0;
        open += (wanted - open) * MathF.Min(1, Time.Delta * (wanted > open ? OpenRate : CloseRate));
        weight += (wanted - weight) * MathF.Min(1, Time.Delta * 6);
        m_Mouth.LocalScale = V(0.65f + 0.35f * open, MathF.Max(0.01f, open), Math.Clamp(open / Shaped, 0.01f, 1));
        m_Head.LocalRotation *= Maths.FromEuler(Nods * weight, 0, 0);
        ScreenPosition = null;
        if (!speaks || CameraManager.Instance.GUICamera is not { } camera) return;
        var seen = camera.WorldToScreen(m_Head.Position);
        ScreenPosition = new(seen.X, seen.Y);
    }
}
