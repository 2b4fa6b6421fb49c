namespace Vorel.Configurations.Analytics;

public interface IUserProperties
{
    string this[string key] { set; }
}
