using System.Collections;

namespace Vorel.Extensions
{
    /// Until the foundation's typed readers are there.
    static class StandInReaders
    {
        public static T Read<T>(this IDictionary self, string key, T defaultValue)
        {
            if (!self.Contains(key)) return defaultValue;
            try
            {
                object? value = self[key];
                if (value is T fits) return fits;
                if (typeof(T).IsEnum) return value is string name ? (T)Enum.Parse(typeof(T), name) : (T)Enum.GetValues(typeof(T)).GetValue(Convert.ToInt32(value))!;
                return (T)Convert.ChangeType(value, Nullable.GetUnderlyingType(typeof(T)) ?? typeof(T))!;
            }
            catch (Exception)
            {
                return defaultValue;
            }
        }
    }
}
