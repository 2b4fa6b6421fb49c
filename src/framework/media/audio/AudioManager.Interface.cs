namespace Vorel.Audio;

// The clicks of buttons and toggles: one source of their own.
public partial class AudioManager
{
    Source? clicks;

    /// As a one-shot clicks may overlap, else each cuts off the one before.
    public void PlayUISFX(Sound? audioClip, bool playOneShot = true)
    {
        if (audioClip == null) return;
        if (clicks == null) clicks = Node.Add<Source>();
        clicks.Sound = audioClip;
        if (playOneShot) clicks.PlayOver(audioClip);
        else clicks.Play();
    }
}
