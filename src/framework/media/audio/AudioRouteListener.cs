namespace Vorel.Audio;

public delegate void OnAudioRouteChangedDelegate(string audioRoute);

/// <summary>Knows the current audio output, if the platform reports it.</summary>
public class AudioRouteListener : Component
{
    public const string SpeakerRoute = "Speaker", HeadphonesRoute = "Headphones", AirplayRoute = "Airplay";

    static AudioRouteListener? s_instance;

    static AudioRouteListener() => Statics.OnReset(() => s_instance = null);

    public event OnAudioRouteChangedDelegate? OnAudioRouteChanged;
    public string CurrentAudioRoute { get; private set; } = "";

    public static bool IsInstanceNull => s_instance is not { Exists: true };

    public static AudioRouteListener Instance
    {
        get
        {
            if (s_instance is not { Exists: true }) new Node(nameof(AudioRouteListener)).Add<AudioRouteListener>();
            return s_instance!;
        }
    }

    protected override void OnCreated()
    {
        if (s_instance is not { Exists: true }) s_instance = this;
        s_instance.Node.Persist();
        CurrentAudioRoute = "Unknown";
    }

    protected override void OnDestroyed()
    {
        if (ReferenceEquals(s_instance, this)) s_instance = null;
    }

    public void AudioRouteChangedCallback(string newAudioRoute)
    {
        if (newAudioRoute == CurrentAudioRoute) return;
        CurrentAudioRoute = newAudioRoute;
        OnAudioRouteChanged?.Invoke(newAudioRoute);
    }
}
