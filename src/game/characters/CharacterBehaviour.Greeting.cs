using Vorel.Audio;

namespace Velmora;

public partial class CharacterBehaviour
{
    const string GreetingState = "Greet";
    const float CrossFadeTime = 0.12f, VoiceCooldown = 1.1f, TouchSeriesTimeout = 2.5f;
    const int TouchesForTrick = 3, MouthLayer = 1;

    [Stored] public List<Sound> m_Voices = [];
    float lastTouch = float.MinValue, voiceCooldownEnd = float.MinValue;
    int touchCount, voiceIndex;

    /// <summary>The animation played when the horse is touched several times in a row.</summary>
    protected virtual string TrickState => "RearUp";

    /// <summary>While true, the horse answers a touch with its voice only.</summary>
    protected virtual bool IsBusy => m_Animator is not { Exists: true } animator || animator.GetState().Is(TrickState);

    /// <summary>Plays the horse's calls in turn.</summary>
    public void Speak() => Say(m_Voices.Count > 0 ? m_Voices[voiceIndex % m_Voices.Count] : null);

    protected void Nod() => m_Animator?.CrossFade(GreetingState, CrossFadeTime);

    // Skipped while the horse eats.
    void MoveMouth()
    {
        if (m_Animator is { Exists: true } animator && animator.GetState(MouthLayer).Is("MouthShut")) animator.CrossFade("Call", 0.06f);
    }

    /// <summary>Returns false, without playing the sound, while the previous call still sounds.</summary>
    protected bool Say(Sound? sound)
    {
        if (Time.Now < voiceCooldownEnd) return false;
        voiceCooldownEnd = Time.Now + Math.Max(VoiceCooldown, sound?.Length ?? 0);
        voiceIndex++;
        AudioManager.Instance.PlaySFX(sound);
        MoveMouth();
        return true;
    }

    /// <summary>Answers a touch with a call and a greeting, or with a trick after several touches.</summary>
    public void Greet()
    {
        touchCount = Time.Now - lastTouch < TouchSeriesTimeout ? touchCount + 1 : 1;
        lastTouch = Time.Now;
        Speak();
        if (!IsBusy) m_Animator!.CrossFade(touchCount % TouchesForTrick == 0 ? TrickState : GreetingState, CrossFadeTime);
    }
}
