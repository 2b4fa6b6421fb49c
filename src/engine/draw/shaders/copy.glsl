// One picture instead of the whole target.
name copy
with whole

[fragment]
void main() { o = texture(_MainTex, u); }
