namespace Zorv.Screens;

/// <summary>On the way to the races: red when a room waits to be settled, yellow while there is a ticket.</summary>
public sealed class UITimeAttackRedDot : LobbyRedDot
{
    protected override void OnCreate() => this.Hear<CurrencyUpdateMessage>(_ => SetRedDot());

    protected override Sign Find()
    {
        if (RedDotService.ShowTimeAttackRedDot())
            return Sign.Red;
        return RedDotService.ShowTimeAttackYellowDot() ? Sign.Yellow : Sign.None;
    }
}
