using Newtonsoft.Json.Linq;

namespace Zorv.App;

/// <summary>Receives the publisher's answers on any thread and hands them on, one a frame, on the main thread.</summary>
public sealed class NativeCallBack : Behaviour
{
    private const string ObjectName = "NoxaSDKNativeCallBack";
    private const string Method = "METHOD";

    private static readonly Lock queueLock = new();
    private static readonly Queue<string> resultQueue = new(10);

    /// <summary>An answer names its handler, and only these can be named.</summary>
    private static readonly Dictionary<string, Action<string>> Handlers = new(StringComparer.Ordinal)
    {
        ["OnInitNotify"] = static json => Handle<InitRet>(json, NoxasdkEvent.Instance.HandleInitNotify),
        ["OnLoginNotify"] = static json => Handle<LoginRet>(json, NoxasdkEvent.Instance.HandleLoginNotify),
        ["OnLinkNotify"] = static json => Handle<LinkRet>(json, NoxasdkEvent.Instance.HandleLinkNotify),
        ["OnUnLinkNotify"] = static json => Handle<UnLinkRet>(json, NoxasdkEvent.Instance.HandleUnLinkNotify),
        ["OnMigrationCodeNotify"] = static json => Handle<MigrationCodeRet>(json, NoxasdkEvent.Instance.HandleMigrationCodeNotify),
        ["OnVerificationCodeNotify"] = static json => Handle<VerificationCodeRet>(json, NoxasdkEvent.Instance.HandleVerificationCodeNotify),
        ["OnSystemShareNotify"] = static json => Handle<SystemShareRet>(json, NoxasdkEvent.Instance.HandleSystemShareNotify),
        ["OnGetUnderAgeAgreementNotify"] = static json =>
            Handle<GetUnderAgreementRet>(json, NoxasdkEvent.Instance.HandleGetUnderAgreementNotify),
        ["OnClearAccountInfoNotify"] = static json => Handle<ClearAccountInfoRet>(json, NoxasdkEvent.Instance.HandleClearAccountInfoNotify),
        ["OnDeleteAccountNotify"] = static json => Handle<DeleteAccountRet>(json, NoxasdkEvent.Instance.HandleDeleteAccountNotify),
        ["OnRebornAccountNotify"] = static json => Handle<RebornAccountRet>(json, NoxasdkEvent.Instance.HandleRebornAccountNotify),
        ["OnGetAgreementNotify"] = static json => Handle<GetAgreementRet>(json, NoxasdkEvent.Instance.HandleGetAgreementInfoNotify),
        ["OnMessageReceivedNotify"] = static json => Handle<MessageRet>(json, NoxasdkEvent.Instance.HandleMessageReceivedNotify),
        ["OnUserSurveyNotify"] = static json => Handle<SurveyRet>(json, NoxasdkEvent.Instance.HandleUserSurveyNotify),
        ["OnCertNotify"] = static json => Handle<CertRet>(json, NoxasdkEvent.Instance.HandleUserCertNotify),
    };

    private static NativeCallBack? m_instance;

    public static NativeCallBack Instance
    {
        get
        {
            if (m_instance != null)
                return m_instance;
            return m_instance = new SceneObject(ObjectName, Scenes.Kept).AddComponent<NativeCallBack>();
        }
    }

    /// <summary>Makes sure that somebody listens before the first answer comes.</summary>
    public void Init() => NoxaDebug.Log("Init Native CallBack");

    /// <summary>The publisher's way in. Answers carry tokens, so only their names are logged.</summary>
    public static string CallBack(string strJson)
    {
        if (string.IsNullOrEmpty(strJson))
            return "";
        try
        {
            var method = (string?)JObject.Parse(strJson)[Method];
            if (string.IsNullOrEmpty(method))
            {
                NoxaDebug.Log("Process callback error! NoxaSDKMethod is null.");
                return "";
            }
            NoxaDebug.Log("Native CallBack : " + method);
            lock (queueLock)
                resultQueue.Enqueue(strJson);
        }
        catch (Exception error)
        {
            Log.Error("[NoxaSDK]: exception " + error.Message);
        }
        return "";
    }

    protected override void Update()
    {
        string? json;
        lock (queueLock)
            resultQueue.TryDequeue(out json);
        if (json == null)
            return;
        var method = (string)JObject.Parse(json)[Method]!;
        if (Handlers.TryGetValue(method, out var handler))
            handler(json);
        else
            Log.Error($"[NoxaSDK]: exception There is no answer '{method}'.");
    }

    private static void Handle<T>(string json, Action<T> notify) where T : class
    {
        T? ret = null;
        try
        {
            ret = JObject.Parse(json).ToObject<T>();
        }
        catch (Exception error)
        {
            Log.Error($"[NoxaSDK]: exception ParseJson, typeof = {typeof(T).Name}; msg = {error.Message}\n{error.StackTrace}");
        }
        if (ret != null)
            notify(ret);
    }
}
