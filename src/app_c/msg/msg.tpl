<div w-class="band">
    {{for line of it.msgList}}
    {{if line}}
    <app_c-msg-msg_item-msg_item w-did="{{line.id}}" w-class="line" style="top: {{line.top}}px">{ "info": {{line}} }</app_c-msg-msg_item-msg_item>
    {{end}}
    {{end}}
</div>
