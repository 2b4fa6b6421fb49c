using Vorel.Flow;

namespace Vorel.UI;

/// Calls on subsystems that are not there yet, each to be replaced by the real one.
static class Neighbours
{
    static Source? clicks;

    static Neighbours() => Statics.OnReset(() => clicks = null);

    public static void PlayUISFX(Sound? sound, bool isOneShot)
    {
        if (sound == null) return;
        if (clicks == null)
        {
            var node = new Node("Clicks");
            node.Persist();
            clicks = node.Add<Source>();
        }
        if (isOneShot)
        {
            clicks.PlayOver(sound);
            return;
        }
        clicks.Sound = sound;
        clicks.Play();
    }

    public static void PlaySFX(Sound? sound) => PlayUISFX(sound, isOneShot: true);

    public static void OpenContext(View view) { }
    public static void CloseContext(View view) { }
    public static void Tapped(UI.Components.UIButton button) { }
}
