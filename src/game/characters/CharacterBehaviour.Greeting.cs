using Vorel.Audio;

namespace Velmora;

public partial class CharacterBehaviour
{
    const string Greeting = "Greet";
    const float Turn = 0.12f, VoiceRests = 1.1f, Patience = 2.5f;
    const int TouchesForTrick = 3, MouthLayer = 1;

    [Stored] public List<Sound> m_Voices = [];
    float lastTouch = float.MinValue, voiceRestsUntil = float.MinValue;
    int touches, said;

    /// <summary>What it shows to somebody who goes on touching it.</summary>
    protected virtual string Trick => "RearUp";

    /// <summary>Then it answers with its voice alone.</summary>
    protected virtual bool IsBusy => m_Animator is not { Exists: true } body || body.Now().Is(Trick);

    /// <summary>Its calls take turns.</summary>
    public void Speak() => Say(m_Voices.Count > 0 ? m_Voices[said % m_Voices.Count] : null);

    protected void Nod() => m_Animator?.Fade(Greeting, Turn);

    // Not while it eats.
    void MoveMouth()
    {
        if (m_Animator is { Exists: true } body && body.Now(MouthLayer).Is("MouthShut")) body.Fade("Call", 0.06f);
    }

    /// <summary>It lets itself finish: then this call is not heard.</summary>
    protected bool Say(Sound? sound)
    {
        if (Time.Now < voiceRestsUntil) return false;
        voiceRestsUntil = Time.Now + Math.Max(VoiceRests, sound?.Length ?? 0);
        said++;
        AudioManager.Instance.PlaySFX(sound);
        MoveMouth();
        return true;
    }

    /// <summary>Whoever touches it is looked at and hears its voice.</summary>
    public void Greet()
    {
        touches = Time.Now - lastTouch < Patience ? touches + 1 : 1;
        lastTouch = Time.Now;
        Speak();
        if (!IsBusy) m_Animator!.Fade(touches % TouchesForTrick == 0 ? Trick : Greeting, Turn);
    }
}
