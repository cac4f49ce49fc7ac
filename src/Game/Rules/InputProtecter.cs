namespace Zorv.Rules;

/// <summary>Whoever blocks input for a while owns one of these.</summary>
public enum InputLayer
{
    Network, Login, UIOpen, FadeInOrOut, Animation, BattleLoad, BattleUnLoad, Temp1, Temp2, Temp3, Temp4, BattleResult, PlatformService, CashShop,
    HexaPlayerMove, ArenaSimulation, UIDirector, CampaignEnter, InitEchelon, UIGetAsync, Transition, MailCheck,
}

/// <summary>Touches reach the screens only while every layer lets them.</summary>
public sealed class InputProtecter
{
    private readonly Dictionary<InputLayer, bool> canInputLayerDic = Enum.GetValues<InputLayer>().ToDictionary(static layer => layer, static _ => true);

    public bool CanInput { get; private set; } = true;

    public event Action<bool>? OnCanInput;

    public bool this[InputLayer layer]
    {
        get => canInputLayerDic[layer];
        set
        {
            var before = CanInput;
            canInputLayerDic[layer] = value;
            CanInput = !canInputLayerDic.ContainsValue(false);
            InterfaceInput.IsAllowed = CanInput;
            if (CanInput != before)
                OnCanInput?.Invoke(CanInput);
        }
    }

    /// <summary>Gives input back, whatever blocks it.</summary>
    public void ForceTouchOn()
    {
        foreach (var layer in Enum.GetValues<InputLayer>())
            this[layer] = true;
    }

    /// <summary>The layers that block.</summary>
    public string GetInputLayerString() =>
        string.Concat(canInputLayerDic.Where(static pair => !pair.Value).OrderBy(static pair => pair.Key).Select(static pair => $"[{pair.Key} {pair.Value}]"));
}
