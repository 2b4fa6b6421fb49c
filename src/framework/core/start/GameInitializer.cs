namespace Vorel.Initialization;

/// <summary>Starts the game itself once every module has been started.</summary>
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
