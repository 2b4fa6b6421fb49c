using System.Text;
using Vorel.Advertising;
using Vorel.Analytics;
using Vorel.Core;
using Vorel.Debugging;
using Vorel.Downloads.Requests;
using Vorel.Extensions;
using Vorel.Json;
using Vorel.UserData;

namespace Vorel.VorelNetwork;

/// <summary>Adds up what a player has paid, if the host program sells anything.</summary>
public static class UserRevenueTracking
{
    const decimal MinPrice = 0.01m;
    const string SubscriptionTotal = "user_subscription_revenue_total";

    static readonly VorelNetworkAPI m_VorelNetworkAPI = new();
    static readonly OrderedDictionary<string, object> m_UserPropertyRequest = [];
    static VorelNetworkTracking? m_VorelNetworkTrackingInstance;
    static StoreProduct? m_PurchasedProduct;

    static UserRevenueTracking() => Statics.OnReset(() =>
    {
        (m_VorelNetworkTrackingInstance, m_PurchasedProduct) = (null, null);
        m_UserPropertyRequest.Clear();
        m_VorelNetworkAPI.Completed -= OnRequestCompleted;
    });

    public static void Init(VorelNetworkTracking telemetry)
    {
        m_VorelNetworkTrackingInstance = telemetry;
        HostInputs.PurchaseSucceeded += OnPurchaseSucceeded;
        HostInputs.ProductsUpdated += OnStoreProductsUpdated;
        HostInputs.PurchasesRestored += OnRestorePurchaseSucceed;
    }

    public static void OnPurchaseSucceeded(StoreProduct product)
    {
        m_PurchasedProduct = product;
        SetPurchaseUserProperty(product);
    }

    /// <summary>Uses only the first product list in which every price is known.</summary>
    public static void OnStoreProductsUpdated()
    {
        if (HostInputs.Products().Any(it => it.Price <= MinPrice)) return;
        HostInputs.ProductsUpdated -= OnStoreProductsUpdated;
        RefreshRevenue();
    }

    public static void OnRestorePurchaseSucceed(IReadOnlyList<StoreProduct> products) => RefreshRevenue();

    public static void SetPurchaseUserProperty(StoreProduct product)
    {
        if (m_VorelNetworkTrackingInstance is not { } tracking) return;
        if (product.Type == StoreProductType.NonConsumable)
        {
            tracking.TotalEntitlementRevenue += (float)product.StandardizedPrice;
            tracking.EntitlementPurchaseCount++;
        }
        else if (product.Type == StoreProductType.Consumable)
        {
            tracking.TotalConsumableRevenue += (float)product.StandardizedPrice;
            tracking.ConsumablePurchaseCount++;
        }
        RefreshRevenue();
    }

    public static void RefreshRevenue()
    {
        if (m_VorelNetworkTrackingInstance is not { } tracking) return;
        var owned = HostInputs.Products()
            .Where(product => product is { IsPurchased: true, Type: StoreProductType.NonConsumable, IsStoreItemPurchased: true }).ToList();
        if (owned.Count > 0)
        {
            tracking.TotalEntitlementRevenue = (float)owned.Sum(product => product.StandardizedPrice);
            tracking.EntitlementPurchaseCount = owned.Count;
        }
        tracking.TotalNonSubRevenue = tracking.TotalEntitlementRevenue + tracking.TotalConsumableRevenue;
        tracking.TotalNonSubPurchaseCount = tracking.ConsumablePurchaseCount + tracking.EntitlementPurchaseCount;
        SetUserProperty("APP_TOTAL_NONSUB_REVENUE", tracking.TotalNonSubRevenue);
        SetUserProperty("APP_TOTAL_NONSUB_PURCHASE", tracking.TotalNonSubPurchaseCount);
        SetUserProperty("APP_TOTAL_CONSUMABLE_REVENUE", tracking.TotalConsumableRevenue);
        SetUserProperty("APP_TOTAL_ENTITLEMENT_REVENUE", tracking.TotalEntitlementRevenue);
        CalculateTotalRevenue();
    }

    public static void CalculateTotalRevenue()
    {
        if (m_VorelNetworkTrackingInstance is not { } tracking) return;
        m_VorelNetworkAPI.Completed -= OnRequestCompleted;
        m_VorelNetworkAPI.Completed += OnRequestCompleted;
        m_UserPropertyRequest["user_property_keys"] = (string[])[SubscriptionTotal];
        m_UserPropertyRequest["user_entitlement_total"] = tracking.TotalEntitlementRevenue;
        m_UserPropertyRequest["user_non_consumable_purchase_count"] = tracking.TotalNonSubPurchaseCount;
        m_UserPropertyRequest["user_consumable_purchase_total"] = tracking.TotalConsumableRevenue;
        m_UserPropertyRequest["user_request_time"] = Timestamp.GetUnixTimestamp();
        m_VorelNetworkAPI.RequestUserProperty(m_UserPropertyRequest, VorelUserData.Instance.PrivateId, tracking.ProjectID);
        SetTotalRevenue();
    }

    public static void SetTotalRevenue()
    {
        if (m_VorelNetworkTrackingInstance is not { } tracking) return;
        tracking.TotalRevenue = tracking.TotalConsumableRevenue + tracking.TotalEntitlementRevenue + tracking.TotalSubRevenue;
        if (tracking.TotalRevenue <= 0) return;
        SetUserProperty("APP_TOTAL_REVENUE", tracking.TotalRevenue);
        CoreServices.Get<IVorelNetworkService>()?.SaveUserData();
    }

    public static void SetUserProperty(string key, float value) => VorelTelemetry.SetUserProperty(key, value.ToString(CultureInfo.InvariantCulture));

    public static void OnRequestCompleted(object? data)
    {
        m_VorelNetworkAPI.Completed -= OnRequestCompleted;
        if (m_VorelNetworkTrackingInstance is { } tracking && data is Hashtable response && response.GetValue(SubscriptionTotal, 0f) is > 0 and var total)
            tracking.TotalSubRevenue = total;
        SetTotalRevenue();
        VorelTelemetry.UpdateUserProperties();
        if (m_PurchasedProduct is { } product) HostInputs.PurchaseReported?.Invoke(product);
        m_PurchasedProduct = null;
    }
}

public sealed class VorelNetworkAPI
{
    public event Action<object?>? Completed;

    public void RequestUserProperty(OrderedDictionary<string, object>? userProperty, string vorelID, string appName)
    {
        var configuration = VorelNetworkService.Configuration;
        string url = configuration?.BaseApiUrl ?? "", apiKey = configuration?.APIKey ?? "";
        if (userProperty != null) userProperty["is_dev"] = IsDeviceAuthenticated() ? "true" : "false";
        string? error = userProperty == null ? "user property not assigned" : string.IsNullOrEmpty(vorelID) ? "Vorel ID not assigned"
            : string.IsNullOrEmpty(appName) ? "AppName not assigned" : url == "" ? "url unassigned" : apiKey == "" ? "apiKey unassigned" : null;
        if (error != null)
        {
            LogAPIError(error);
            return;
        }
        string address = $"{url}?app={Uri.EscapeDataString(appName)}&id={Uri.EscapeDataString(vorelID)}";
        if (!HouseNetwork.IsRemote(address) || !HouseNetwork.IsSecure(address))
        {
            Completed?.Invoke("{}");
            return;
        }
        var request = new WebRequest("POST", address)
            { Body = Encoding.UTF8.GetBytes(JsonUtility.Write(userProperty)), ContentType = "application/json" };
        request.Headers["x-api-key"] = apiKey;
        request.Send().Done += () => OnRequestCompleted(request);
    }

    public void LogAPIError(string errorMessage)
    {
        Devorel.LogError(errorMessage);
        Completed?.Invoke("{}");
    }

    public static bool IsDeviceAuthenticated() => VorelNetworkTelemetry.IsInternalDevice();

    void OnRequestCompleted(WebRequest request) =>
        Completed?.Invoke(request.Result != WebResult.Done ? request.Error
            : Encoding.UTF8.GetString(request.Data).TableFromJson());
}
