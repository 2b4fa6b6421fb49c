using Vorel.Audio.Voiceovers;
using Vorel.CrossPromo;

namespace Velmora;

/// <summary>The door to the game. Who only looks on is told what the button does.</summary>
public class FrontDoorView : CrossPromoView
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
        VoiceoverManager.Instance.Stop();                                                  // or who has tapped the button is still asked to
    }
}
