using Vorel.Audio;
using Vorel.Cameras;

namespace Velmora.Stage;

/// <summary>Opens the fairy's mouth according to the loudness of her voice, and nods with the words. Ignores the narrator's lines.</summary>
sealed class FairyLipSync : Component
{
    const float SilentPeak = 0.04f, LoudPeak = 0.45f, OpenRate = 34, CloseRate = 18, FullDepthOpenness = 0.15f, NodAngle = 7;

    /// <summary>Position of her head on the screen while she speaks, otherwise null.</summary>
    public static Vector2? ScreenPosition { get; private set; }

    [Stored] public Node Mouth = null!, Head = null!;
    float openness, weight;

    protected override void OnDisabled() => ScreenPosition = null;

    protected override void OnLateFrame()
    {
        var voice = AudioManager.Instance.NarratorAudioSource;
        bool isSpeaking = voice is { IsPlaying: true, Sound: { } line } && Voices.IsFairyLine(line.Name);
        float target = isSpeaking ? SmoothStep(SilentPeak, LoudPeak, voice!.Peak) : 0;
        openness += (target - openness) * MathF.Min(1, Time.Delta * (target > openness ? OpenRate : CloseRate));
        weight += (target - weight) * MathF.Min(1, Time.Delta * 6);
        Mouth.LocalScale = V(0.65f + 0.35f * openness, MathF.Max(0.01f, openness), Math.Clamp(openness / FullDepthOpenness, 0.01f, 1));
        Head.LocalRotation *= Maths.FromEuler(NodAngle * weight, 0, 0);
        ScreenPosition = null;
        if (!isSpeaking || CameraManager.Instance.GUICamera is not { } camera) return;
        var screenPosition = camera.WorldToScreen(Head.Position);
        ScreenPosition = new(screenPosition.X, screenPosition.Y);
    }
}
