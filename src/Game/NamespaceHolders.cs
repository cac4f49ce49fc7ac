namespace Zorv.Screens { internal static class NamespaceHolder; }
