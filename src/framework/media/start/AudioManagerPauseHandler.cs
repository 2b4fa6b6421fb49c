using Vorel.Pausing;

namespace Vorel.Audio;

/// <summary>Pauses effects, loops and the spoken clip along with the game. Music and UI clicks continue.</summary>
public class AudioManagerPauseHandler : PausableBehaviour
{
    AudioManager? _audioManager;

    protected override void OnCreated() => _audioManager = Node.Get<AudioManager>();

    protected override void OnPaused()
    {
        if (_audioManager == null) return;
        _audioManager.PauseSFX();
        _audioManager.PauseAllLoopingSFX();
        _audioManager.PauseVOSFX();
    }

    protected override void OnResumed()
    {
        if (_audioManager == null) return;
        _audioManager.ResumeSFX();
        _audioManager.ResumeAllLoopingSFX();
        _audioManager.ResumeVOSFX();
    }
}
