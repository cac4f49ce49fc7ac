namespace Zorv.Ui;

/// <summary>Each feature that blocks input for a while owns one of these.</summary>
public enum InputLayer
{
    Network, Login, UIOpen, FadeInOrOut, Animation, BattleLoad, BattleUnLoad, Temp1, Temp2, Temp3, Temp4, BattleResult, PlatformService,
    CashShop,
    HexaPlayerMove, ArenaSimulation, UIDirector, CampaignEnter, InitEchelon, UIGetAsync, Transition, MailCheck,
}

/// <summary>Touches reach the screens only while every layer lets them.</summary>
public sealed class InputProtecter
{
    /// <summary>What holds a layer now; of two, the first to end leaves it blocked.</summary>
    private readonly HashSet<Scope> holders = [];

    private readonly Dictionary<InputLayer, bool> canInputLayerDic = Enum.GetValues<InputLayer>()
        .ToDictionary(static layer => layer, static _ => true);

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

    /// <summary>
    /// Blocks a layer of the screens until the scope ends. In a step routine, `using var hold = InputProtecter.Hold(layer);` lets go
    /// however the routine ends: done, failed, stopped, or gone with its object.
    /// </summary>
    public static IDisposable Hold(InputLayer layer) => new Scope(layer);

    private sealed class Scope : IDisposable
    {
        private readonly InputLayer layer;

        public Scope(InputLayer layer)
        {
            this.layer = layer;
            UIManager.CanInputLayer.holders.Add(this);
            UIManager.CanInputLayer[layer] = false;
        }

        public bool Holds(InputLayer other) => other == layer;

        /// <summary>Once: a layer is a switch, and may have been taken anew since.</summary>
        public void Dispose()
        {
            if (UIManager.CanInputLayer.holders.Remove(this))
                UIManager.CanInputLayer.Free(layer);
        }
    }

    /// <summary>Allows a layer, unless a scope still holds it.</summary>
    public void Free(InputLayer layer)
    {
        if (!holders.Any(holder => holder.Holds(layer)))
            this[layer] = true;
    }

    /// <summary>Gives input back, whatever blocks it.</summary>
    public void ForceTouchOn()
    {
        holders.Clear();
        foreach (var layer in Enum.GetValues<InputLayer>())
            this[layer] = true;
    }

    /// <summary>The layers that block.</summary>
    public string GetInputLayerString() =>
        string.Concat(canInputLayerDic.Where(static pair => !pair.Value).OrderBy(static pair => pair.Key)
            .Select(static pair => $"[{pair.Key} {pair.Value}]"));
}
