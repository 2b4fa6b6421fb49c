namespace Vorel.Initialization;

/// Starts the game itself once every module has been started.
public abstract class GameInitializer : ScriptableInitializer
{
    public override void Initialize()
    {
        try
        {
            InitializeGame();
            OnSuccess();
        }
        catch
        {
            OnFailure();
            throw;
        }
    }

    public abstract void InitializeGame();
}
