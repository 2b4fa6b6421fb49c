using Vorel.Audio;
using Vorel.Cameras;

namespace Velmora.Stage;

/// <summary>Her mouth opens as loud as she speaks, and her head gives weight to the words. The narrator's lines are not hers.</summary>
sealed class FairyLips : Component
{
    const float Silent = 0.04f, Loud = 0.45f, Opens = 34, Shuts = 18, Shaped = 0.15f, Nods = 7;

    /// <summary>Where on the screen she speaks; null while she is silent or away.</summary>
    public static Vector2? Place { get; private set; }

    [Stored] public Node m_Mouth = null!, m_Head = null!;
    float open, weight;

    protected override void OnDisabled() => Place = null;

    protected override void OnLateFrame()
    {
        var voice = AudioManager.Instance.NarratorAudioSource;
        bool speaks = voice is { IsPlaying: true, Sound: { } line } && Voices.IsOfFairy(line.Name);
        float wanted = speaks ? Smooth(Silent, Loud, voice!.Heard) : 0;
        open += (wanted - open) * MathF.Min(1, Time.Delta * (wanted > open ? Opens : Shuts));
        weight += (wanted - weight) * MathF.Min(1, Time.Delta * 6);
        m_Mouth.LocalScale = V(0.65f + 0.35f * open, MathF.Max(0.01f, open), Math.Clamp(open / Shaped, 0.01f, 1));
        m_Head.LocalRotation *= Maths.Turned(Nods * weight, 0, 0);
        Place = null;
        if (!speaks || CameraManager.Instance.GUICamera is not { } eye) return;
        var seen = eye.ToScreen(m_Head.Position);
        Place = new(seen.X, seen.Y);
    }
}
