using Vorel.Audio.Voiceovers;
using Vorel.CrossPromo;

namespace Velmora;

/// <summary>The title screen. A player who only looks is told what the button does.</summary>
public class LandingPageView : CrossPromoView
{
    protected override void OnViewOpened()
    {
        base.OnViewOpened();
        if (!ShouldSkipLandingPage) Reminder.Task = VoiceoverResourcesData.FRONT_DOOR;
    }

    protected override void OnViewClosed()
    {
        base.OnViewClosed();
        Reminder.Task = null;
        VoiceoverManager.Instance.Stop();                                                  // else a player who tapped the button is still asked to
    }
}
